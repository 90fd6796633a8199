/** Splits an address at the first "?". The values of its parameters may contain further ones. */
export function splitQuery(address: string): { path: string; query: URLSearchParams } {
  const [path = '', ...query] = address.split('?');
  return { path, query: new URLSearchParams(query.join('?')) };
}
