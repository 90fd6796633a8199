const addresses = new WeakMap<Blob, string>();
/** Frees the address of a file that is no longer used. Until then the file stays in memory, and films are large. */
const forgotten = new FinalizationRegistry<string>((address) => URL.revokeObjectURL(address));

/** The address at which <img> and <video> find a file: always the same one, valid as long as the file is referenced. */
export function fileAddress(file: Blob): string {
  const known = addresses.get(file);
  if (known) return known;
  const address = URL.createObjectURL(file);
  addresses.set(file, address);
  forgotten.register(file, address);
  return address;
}
