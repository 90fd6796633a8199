import { isNative } from './native';

/** Keeps the phone's text-size setting out of the app, whose bars and buttons have no room for larger letters. */
export async function ignoreSystemTextSize() {
  if (isNative()) await (await import('@capacitor/text-zoom')).TextZoom.set({ value: 1 });
}
