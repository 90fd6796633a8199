/** Masks the middle of an ID card number: 330106********1234. */
export function maskIdCard(number: string): string {
  const { length } = number;
  if (length <= 4) return number;
  const [front, back] = length < 10 ? [2, 2] : [6, 4];
  return number.slice(0, front) + '*'.repeat(length - front - back) + number.slice(-back);
}

export const isIdCard = (number: string) => /^\d{17}[\dXx]$/.test(number);
