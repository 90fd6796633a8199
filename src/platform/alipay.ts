import { Capacitor, registerPlugin } from '@capacitor/core';
import { simulated } from './simulated';

export interface AlipayReply {
  /** "9000" is paid, "6001" cancelled, "8000" and "6004" not known yet; others are failures. */
  resultStatus: string;
}

export interface AlipayAuthReply {
  /** As for payments. */
  resultStatus: string;
  /** Why not. */
  memo?: string;
  /** A query that holds the "auth_code". */
  result?: string;
}

export interface Alipay {
  /** This build has no way to Alipay at all. */
  readonly isMissing?: true;
  isInstalled(): Promise<boolean>;
  /** Pays an order text that the server got from Alipay; completes when the resident is back. */
  pay(order: string): Promise<AlipayReply>;
  /** Asks the resident whether the app may know their account, with a text that the server got from Alipay. */
  authorize(info: string): Promise<AlipayAuthReply>;
}

/** The plugin of the phone's shell. */
interface Plugin {
  isInstalled(): Promise<{ value: boolean }>;
  pay(options: { order: string }): Promise<AlipayReply>;
  authorize(options: { info: string }): Promise<AlipayAuthReply>;
}

function phone(): Alipay {
  const plugin = registerPlugin<Plugin>('Alipay');
  return {
    isInstalled: async () => (await plugin.isInstalled()).value,
    pay: (order) => plugin.pay({ order }),
    authorize: (info) => plugin.authorize({ info }),
  };
}

const unavailable = async () => {
  throw new Error('unavailable');
};
const none: Alipay = {
  isMissing: true,
  isInstalled: async () => false,
  pay: unavailable,
  authorize: unavailable,
};

export const alipay = Capacitor.isPluginAvailable('Alipay') ? phone() : (simulated.alipay ?? none);
