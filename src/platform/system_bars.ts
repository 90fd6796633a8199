import { SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core';
import { isNative } from './native';

/** Colours the phone's clock and battery so that they can be read on a dark or light background. */
export async function setBarsFor(ground: 'dark' | 'light') {
  if (!isNative()) return;
  const style = ground === 'dark' ? SystemBarsStyle.Dark : SystemBarsStyle.Light;
  await SystemBars.setStyle({ bar: SystemBarType.StatusBar, style });
}
