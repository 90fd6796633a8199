import { registerPlugin } from '@capacitor/core';
import { systemName } from './native';

/** See `plugins/phone`. */
const plugin = registerPlugin<{
  addListener(event: 'off', listener: () => void): Promise<{ remove(): Promise<void> }>;
}>('Headset');

/**
 * Calls `listener` when a headset is taken off, or has run down: everybody would hear the rest from the loudspeaker. Only
 * on Android, as iPhones pause all sounds by themselves. Returns a function that stops this.
 */
export function onHeadsetOff(listener: () => void): () => void {
  if (systemName() !== 'Android') return () => {};
  const listening = plugin.addListener('off', listener);
  return () => void listening.then(({ remove }) => remove());
}
