/**
 * Returns a function that loads a module at the first call and then keeps it. For code that also runs in the background:
 * there, Android's web view soon stops answering `import()`, even for a module that was loaded before.
 */
export function loadOnce<Module>(load: () => Promise<Module>): () => Promise<Module> {
  let loaded: Module | undefined;
  return async () => (loaded ??= await load());
}
