/** Leaves out each row whose id an earlier one has. Rows without an id all stay. */
export function eachOnce<T>(rows: T[], idOf: (row: T) => unknown): T[] {
  const seen = new Set<unknown>();
  return rows.filter((row) => {
    const id = idOf(row);
    const isNew = !id || !seen.has(id);
    seen.add(id);
    return isNew;
  });
}
