/** Loads one of several pages that a file exports by name. */
export const pageFrom =
  <File, Name extends keyof File>(load: () => Promise<File>, name: Name) =>
  async () => ({ default: (await load())[name] });
