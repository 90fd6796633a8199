import { Capacitor, registerPlugin } from '@capacitor/core';
import { simulated } from './simulated';

export interface AlipayReply {
  /** "9000" is paid, "6001" cancelled, "8000" and "6004" not known yet; others are failures. */
  resultStatus: string;
}

export interface Alipay {
  /** This build has no way to Alipay at all. */
  readonly isMissing?: true;
  isInstalled(): Promise<boolean>;
  /** Pays an order text that the server got from Alipay; completes when the resident is back. */
  pay(order: string): Promise<AlipayReply>;
}

/** The plugin of the phone's shell. */
interface Plugin {
  isInstalled(): Promise<{ value: boolean }>;
  pay(options: { order: string }): Promise<AlipayReply>;
}

function phone(): Alipay {
  const plugin = registerPlugin<Plugin>('Alipay');
  return {
    isInstalled: async () => (await plugin.isInstalled()).value,
    pay: (order) => plugin.pay({ order }),
  };
}

const none: Alipay = {
  isMissing: true,
  isInstalled: async () => false,
  pay: async () => {
    throw new Error('unavailable');
  },
};

export const alipay = Capacitor.isPluginAvailable('Alipay') ? phone() : (simulated.alipay ?? none);
