const open = new Set<() => Promise<unknown>>();

/** A list that shows requests for help follows what happens to them on other pages. Answers what ends that. */
export function followHelps(refresh: () => Promise<unknown>): () => void {
  open.add(refresh);
  return () => open.delete(refresh);
}

/** Something has become of a request: all open lists load anew, and tell of their failures themselves. */
export const refreshHelps = () => Promise.allSettled([...open].map((refresh) => refresh()));
