import type { Alipay } from './alipay';
import type { BleCentral } from './ble_central';
import type { RingChannel } from './ring_channel';
import type { WakeWord } from './wake_word';
import type { Wechat } from './wechat';

/** Plays what this machine lacks. Filled before anything looks for it, and only in development and tests. */
export const simulated: {
  alipay?: Alipay;
  bleCentral?: BleCentral;
  ringChannel?: RingChannel;
  wakeWord?: WakeWord;
  wechat?: Wechat;
} = {};
