import type { Handler } from './domain.ts';

const names = /:(\w+)/g;

/** Joins the records of several domains. Throws if two of them have the same key. */
export function joined<T>(parts: (Record<string, T> | undefined)[], same = (key: string) => key) {
  const entries = parts.flatMap((part) => Object.entries(part ?? {}));
  const seen = new Set<string>();
  for (const [key] of entries) {
    if (seen.has(same(key))) throw new Error(`${key} is answered twice`);
    seen.add(same(key));
  }
  return entries;
}

/** Returns a function that finds the handler for "DELETE community/posts/17", and the value of ":id" in its path. */
export function router(calls: (Record<string, Handler> | undefined)[]) {
  const routes = joined(calls, (target) => target.replace(names, ':'))
    .map(([target, handler]) => ({
      handler,
      names: target.match(names)?.length ?? 0,
      pattern: new RegExp(`^${target.replace(names, '(?<$1>[^/]+)')}$`),
    }))
    // Routes with fewer names come first, so that "posts/list" isn't taken for "posts/:id".
    .sort((a, b) => a.names - b.names);

  return (target: string) => {
    for (const { pattern, handler } of routes) {
      const match = pattern.exec(target);
      if (!match) continue;
      const values = Object.entries(match.groups ?? {}).map(([name, value]) => [
        name,
        decodeURIComponent(value),
      ]);
      return { handler, params: Object.fromEntries(values) as Record<string, string> };
    }
    return undefined;
  };
}
