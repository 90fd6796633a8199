/** The part before the first "?", and the parameters behind it, whose values may hold more of them. */
export function splitQuery(address: string): { path: string; query: URLSearchParams } {
  const [path = '', ...query] = address.split('?');
  return { path, query: new URLSearchParams(query.join('?')) };
}
