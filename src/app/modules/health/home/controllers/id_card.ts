import { halfWidth } from '@/app/core/utils/typed_text';

/** Masks the middle of an ID card number: 330106********1234. */
export function maskIdCard(number: string): string {
  const { length } = number;
  if (length <= 4) return number;
  const [front, back] = length < 10 ? [2, 2] : [6, 4];
  return number.slice(0, front) + '*'.repeat(length - front - back) + number.slice(-back);
}

/** What was typed or pasted, without blanks between the groups. Stars belong to a masked number. */
export const idCardSigns = (text: string) => halfWidth(text).replace(/[^\dXx*]/g, '');

export const isIdCard = (number: string) => /^\d{17}[\dXx]$/.test(number);
