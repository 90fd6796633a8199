import { Capacitor, registerPlugin } from '@capacitor/core';
import { toBase64 } from './base64';
import { simulated } from './simulated';

/** What the server got from WeChat for one payment. */
export interface WechatPayRequest {
  appId: string;
  partnerId: string;
  prepayId: string;
  package: string;
  nonceStr: string;
  timestamp: number;
  sign: string;
}

export interface WechatShareMessage {
  scene: 'chat' | 'moments';
  title: string;
  description: string;
  thumbnail?: Uint8Array;
  /** What is shared: the address of a page, a picture, or the path of a picture's file. */
  content: { webPage: string } | { image: Uint8Array } | { imagePath: string };
}

/** 0 is done and -2 cancelled; other codes are failures. A payment's reply names the payment. */
export type WechatReply =
  { type: 'pay'; errCode: number; prepayId: string } | { type: 'share'; errCode: number };

export interface Wechat {
  /** Set if this build lacks WeChat's software. */
  readonly isMissing?: true;
  /**
   * Must be called before anything else, and may be called again. Resolves with whether WeChat accepted `appId`: on
   * Android, with false if WeChat isn't installed.
   */
  register(appId: string): Promise<boolean>;
  isInstalled(): Promise<boolean>;
  /** Opens WeChat to pay. Resolves with whether it opened; the outcome comes through `onReply`. */
  pay(request: WechatPayRequest): Promise<boolean>;
  share(message: WechatShareMessage): Promise<boolean>;
  /** Delivers the reply that started the app: it came before anything could listen for it. */
  repeatReply(): Promise<void>;
  /** Returns a function that stops listening. */
  onReply(listener: (reply: WechatReply) => void): () => void;
}

type Answer = Promise<{ value: boolean }>;

/** The native plugin, see `plugins/phone`. It takes bytes as base64. */
interface Plugin {
  register(options: { appId: string }): Answer;
  isInstalled(): Answer;
  pay(request: WechatPayRequest): Answer;
  share(message: {
    scene: string;
    title: string;
    description: string;
    thumbnail?: string;
    webPage?: string;
    image?: string;
    imagePath?: string;
  }): Answer;
  repeatReply(): Promise<void>;
  addListener(name: 'reply', listener: (reply: WechatReply) => void): Promise<{ remove(): Promise<void> }>;
}

function phone(): Wechat {
  const plugin = registerPlugin<Plugin>('Wechat');
  const said = async (answer: Answer) => (await answer).value;
  return {
    register: (appId) => said(plugin.register({ appId })),
    isInstalled: () => said(plugin.isInstalled()),
    pay: (request) => said(plugin.pay(request)),
    share: ({ thumbnail, content, ...texts }) =>
      said(
        plugin.share({
          ...texts,
          ...('image' in content ? { image: toBase64(content.image) } : content),
          thumbnail: thumbnail && toBase64(thumbnail),
        }),
      ),
    repeatReply: () => plugin.repeatReply(),
    onReply(listener) {
      const listening = plugin.addListener('reply', listener);
      return () => listening.then((subscription) => subscription.remove());
    },
  };
}

const none: Wechat = {
  isMissing: true,
  register: async () => true,
  isInstalled: async () => false,
  pay: async () => false,
  share: async () => false,
  repeatReply: async () => {},
  onReply: () => () => {},
};

export const wechat = Capacitor.isPluginAvailable('Wechat') ? phone() : (simulated.wechat ?? none);
