import { Capacitor, registerPlugin } from '@capacitor/core';
import { simulated } from './simulated';

export interface AlipayReply {
  /** "9000" is paid, "6001" cancelled, "8000" and "6004" not known yet; others are failures. */
  resultStatus: string;
}

export interface AlipayAuthReply {
  /** The same codes as in `AlipayReply`. */
  resultStatus: string;
  /** The reason for a failure. */
  memo?: string;
  /** A query string with the parameter "auth_code". */
  result?: string;
}

export interface Alipay {
  /** Set if this build lacks Alipay's software. */
  readonly isMissing?: true;
  isInstalled(): Promise<boolean>;
  /** Opens Alipay to pay; `order` is the text that the server got from it. Resolves when the resident comes back. */
  pay(order: string): Promise<AlipayReply>;
  /** Opens Alipay to ask whether the app may know the resident's account; `info` is a text like `order`. */
  authorize(info: string): Promise<AlipayAuthReply>;
}

/** The native plugin, see `plugins/phone`. */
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
