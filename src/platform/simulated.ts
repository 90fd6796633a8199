import type { Alipay } from './alipay';
import type { BleCentral } from './ble_central';
import type { RingChannel } from './ring_channel';
import type { WakeWord } from './wake_word';
import type { Wechat } from './wechat';

/**
 * Simulated apps and devices, for development and tests. `simulated_devices.ts` sets them before the other modules here
 * look for them; in release builds this stays empty.
 */
export const simulated: {
  alipay?: Alipay;
  bleCentral?: BleCentral;
  ringChannel?: RingChannel;
  wakeWord?: WakeWord;
  wechat?: Wechat;
} = {};
