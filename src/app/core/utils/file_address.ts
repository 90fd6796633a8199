const addresses = new WeakMap<File, string>();

/** Where <img> and <video> find a file that the resident picked; always the same for the same file. */
export function fileAddress(file: File): string {
  const address = addresses.get(file) ?? URL.createObjectURL(file);
  addresses.set(file, address);
  return address;
}
