import { clock } from '@/platform/clock';
import { charactersOf } from './characters';

/** "37.0" or "122.1204": the server and the map service want a decimal point in every coordinate. */
export const decimalText = (value: number): string =>
  Number.isInteger(value) ? `${value}.0` : String(value);

/** "100.00" is 100, "12.50" is 12.5, and what is no number stays as it is. */
export const trimZeros = (amount: string): string =>
  amount.trim() && !Number.isNaN(Number(amount)) ? String(Number(amount)) : amount;

/** "1,234" or "1,234.50". */
export function formatPrice(value: number): string {
  const [whole = '', decimals] = (Number.isInteger(value) ? String(value) : value.toFixed(2)).split('.');
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, ',');
  return decimals ? `${grouped}.${decimals}` : grouped;
}

/** Counts from ten thousand on are given in 万: "1.50万". */
export function formatNumber(value: number): string {
  if (value < 10_000) return formatPrice(value);
  return `${formatPrice(Number((value / 10_000).toFixed(2)))}万`;
}

/**
 * "1.20万" or "12,345". Only multiples of 100 are given in 万: any other amount would be rounded, and the resident would
 * pay more or less than they read.
 */
export const amountText = (yuan: number): string =>
  yuan % 100 === 0 ? formatNumber(yuan) : formatPrice(yuan);

/** "2026-03-05 09:07:03", the phone's time. */
export function localTimeText(date = new Date(clock.now())): string {
  const local = new Date(date.getTime() - date.getTimezoneOffset() * 60_000);
  return local.toISOString().slice(0, 19).replace('T', ' ');
}

/** The first 20 characters, for titles made from a description. Never cuts an emoji apart. */
export const safeSubstring = (text: string): string => text.slice(0, [...charactersOf(text)][20]?.index);

export type DistanceUnit = 'meter' | 'kilometer';

const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** The angle between two places as seen from the centre of the earth, in radians. */
export function angleBetween(lat1: number, lon1: number, lat2: number, lon2: number): number {
  const north = Math.sin(radians(lat1 - lat2) / 2) ** 2;
  const east = Math.sin(radians(lon1 - lon2) / 2) ** 2;
  return 2 * Math.asin(Math.sqrt(north + Math.cos(radians(lat1)) * Math.cos(radians(lat2)) * east));
}

/** The straight line between two places; 0 when one of them is unknown. */
export function calculateDistanceByLatLng(
  lat1 = Number.NaN,
  lon1 = Number.NaN,
  lat2 = Number.NaN,
  lon2 = Number.NaN,
  { unit = 'meter' }: { unit?: DistanceUnit } = {},
): number {
  const isWithin = (limit: number) => (degrees: number) => Math.abs(degrees) <= limit;
  if (![lat1, lat2].every(isWithin(90)) || ![lon1, lon2].every(isWithin(180))) return 0;
  const meters = angleBetween(lat1, lon1, lat2, lon2) * 6_371_000;
  return unit === 'kilometer' ? meters / 1000 : meters;
}
