import { Capacitor } from '@capacitor/core';
import type { FileModel } from '@/app/data/models/file_model';
import { publishMultiFile } from '@/app/data/providers/file';
import { clock } from '@/platform/clock';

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

/** "2026-03-05 09:07:03", the phone's time. */
export function localTimeText(): string {
  const now = new Date(clock.now());
  const local = new Date(now.getTime() - now.getTimezoneOffset() * 60_000);
  return local.toISOString().slice(0, 19).replace('T', ' ');
}

/** The first 20 characters, for titles made from a description. Emoji are never cut in half. */
export const safeSubstring = (text: string): string => [...text].slice(0, 20).join('');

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

interface PickedFile {
  fileName: string;
  /** Where the app finds the file: the phone's path, or the address that a picker gave it. */
  path: string;
}

async function readPicked({ fileName, path }: PickedFile): Promise<File | undefined> {
  try {
    const reply = await fetch(Capacitor.convertFileSrc(path));
    const blob = await reply.blob();
    return reply.ok ? new File([blob], fileName, { type: blob.type }) : undefined;
  } catch {
    return undefined;
  }
}

/** Uploads in one request; files that can't be read are left out, so callers compare the numbers. */
export async function uploadFileList(files: PickedFile[]): Promise<FileModel[]> {
  const read = await Promise.all(files.map(readPicked));
  return publishMultiFile(read.filter((file) => file !== undefined));
}

/** A picture in the phone's library. */
export interface PhotoAsset {
  title: string;
  /** Undefined when the phone doesn't have the original. */
  originFile(): Promise<string | undefined>;
}

export interface AlbumItem extends Partial<PickedFile> {
  entity?: PhotoAsset;
}

/** Uploads what was chosen in the album, and notes each file's name and path in its item. */
export async function publishAlbumImgList(items: AlbumItem[]): Promise<FileModel[]> {
  const found: PickedFile[] = [];
  for (const item of items) {
    const path = item.path || (await item.entity?.originFile());
    const fileName = item.entity?.title || `image_${clock.now()}.jpg`;
    if (path) found.push(Object.assign(item, { fileName, path }));
  }
  return uploadFileList(found);
}
