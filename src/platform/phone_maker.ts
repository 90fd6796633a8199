import { isNative } from './native';

/** The phone's maker in lower case, "" in a browser. */
export async function readPhoneMaker(): Promise<string> {
  if (!isNative()) return '';
  const { Device } = await import('@capacitor/device');
  return (await Device.getInfo()).manufacturer.toLowerCase();
}
