import { halfWidth } from './typed_text.ts';

export const isPhoneNumber = (text: string) => /^1[3-9]\d{9}$/.test(text);

/**
 * What was typed, filled in or pasted ("+86 138 0013 8000") as a number of at most 11 digits. iPhones copy a number from
 * the contacts with an invisible mark in front.
 */
export const typedPhoneNumber = (text: string) =>
  halfWidth(text)
    .replace(/^\D*?(\+|00)86/, '')
    .replace(/\D/g, '')
    .replace(/^86(?=1\d{10})/, '')
    .slice(0, 11);

/** Whether a digit was typed into a number that is already whole. It would push out the last one, so it is refused. */
export const isDigitTooMany = (before: string, text: string) =>
  /^\d{11}$/.test(before) && [...text].some((_, i) => text.slice(0, i) + text.slice(i + 1) === before);

/** "138****8000", so that others who see the screen can't read the number. */
export const maskPhoneNumber = (phone: string) =>
  /^\d{11}$/.test(phone) ? `${phone.slice(0, 3)}****${phone.slice(7)}` : phone;

/** "1380****000", as under a health code: one digit more in front than elsewhere in the app. */
export function maskCodePhone(phone: string): string {
  if (phone.includes('*')) return phone.trim();
  const digits = phone.replace(/\D/g, '');
  return digits.length < 11 ? '' : `${digits.slice(0, 4)}****${digits.slice(-3)}`;
}
