import { systemName } from './native';

/** Confirms in the resident's hand that holding a button has started something, if the phone can. */
export async function lightImpact() {
  if (systemName() !== 'iOS') return void navigator.vibrate?.(15);
  // The web view of iPhones can't vibrate.
  const { Haptics, ImpactStyle } = await import('@capacitor/haptics');
  await Haptics.impact({ style: ImpactStyle.Light });
}
