import { isNative } from './native';

/** Android's web view refuses the web's own way. */
export async function writeClipboard(text: string): Promise<void> {
  if (!isNative()) return navigator.clipboard.writeText(text);
  const { Clipboard } = await import('@capacitor/clipboard');
  await Clipboard.write({ string: text });
}
