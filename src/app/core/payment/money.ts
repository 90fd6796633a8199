/** The yuan in a price of any spelling: "¥1,280.00" is 1280, and what holds no figure 0. */
export function readYuan(value: unknown): number {
  if (typeof value === 'number') return Number.isFinite(value) ? value : 0;
  const plain = String(value ?? '').replace(/(\d)[,，](?=\d{3}(?!\d))/g, '$1');
  return Number(/\d*\.?\d+/.exec(plain)?.[0] ?? 0);
}

/** A price in yuan, of any spelling, as whole fen. */
export const fenOf = (yuan: unknown): number => Math.round(readYuan(yuan) * 100);

/** 1250 fen are "12.50". */
export const yuanText = (fen: number): string => (fen / 100).toFixed(2);
