import { isNative } from './native';

/** Phones use a plugin, because Android's web view refuses `navigator.clipboard`. */
export async function writeClipboard(text: string): Promise<void> {
  if (!isNative()) return navigator.clipboard.writeText(text);
  const { Clipboard } = await import('@capacitor/clipboard');
  await Clipboard.write({ string: text });
}
