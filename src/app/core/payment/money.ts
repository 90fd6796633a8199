/** Reads a price in yuan from a number or a text: "¥1,280.00" is 1280. Returns 0 when the text has no number. */
export function readYuan(value: unknown): number {
  if (typeof value === 'number') return Number.isFinite(value) ? value : 0;
  const plain = String(value ?? '').replace(/(\d)[,，](?=\d{3}(?!\d))/g, '$1');
  return Number(/\d*\.?\d+/.exec(plain)?.[0] ?? 0);
}

/** Converts a price in yuan, a number or a text, to whole fen. */
export const fenOf = (yuan: unknown): number => Math.round(readYuan(yuan) * 100);

/** 1250 fen are "12.50". */
export const yuanText = (fen: number): string => (fen / 100).toFixed(2);
