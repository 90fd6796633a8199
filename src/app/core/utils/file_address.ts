const addresses = new WeakMap<Blob, string>();
/** What has an address stays in the phone's memory, and films are large. */
const forgotten = new FinalizationRegistry<string>((address) => URL.revokeObjectURL(address));

/** Where <img> and <video> find a file of this phone, for as long as somebody holds it; the same whenever one asks. */
export function fileAddress(file: Blob): string {
  const known = addresses.get(file);
  if (known) return known;
  const address = URL.createObjectURL(file);
  addresses.set(file, address);
  forgotten.register(file, address);
  return address;
}
