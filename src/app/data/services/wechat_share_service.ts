import { services } from '@/app/core/services';
import { withTimeout } from '@/platform/clock';
import { decodePicture, type Picture } from '@/platform/picture_codec';
import { type WechatShareMessage, wechat } from '@/platform/wechat';
import { checkWechat, type WechatReadyResult } from './wechat_ready';

export type WechatShareResult =
  | Exclude<WechatReadyResult, 'ready'>
  /** WeChat took it, or hasn't said anything for 30 seconds. */
  | 'sent'
  | 'canceledOrRejected'
  /** WeChat didn't open. */
  | 'failed';

export type WechatScene = WechatShareMessage['scene'];

interface WebPage {
  url: string;
  title: string;
  description: string;
  thumbData?: Uint8Array;
}

interface ImageOptions {
  /** The picture's file, when there is one; WeChat then reads that. */
  localImagePath?: string;
  thumbData?: Uint8Array;
}

/** Shares into a WeChat chat or to its Moments. */
export class WechatShareService {
  constructor(private readonly port = wechat) {}

  static get to() {
    return services.find(WechatShareService);
  }

  shareImage(image: Uint8Array, scene: WechatScene, { localImagePath, thumbData }: ImageOptions = {}) {
    const imagePath = localImagePath?.trim();
    return this.#share(thumbData ?? image, {
      scene,
      title: '家庭健康管理',
      description: '家庭健康管理邀请二维码',
      content: imagePath ? { imagePath } : { image },
    });
  }

  shareWebPage({ url, title, description, thumbData }: WebPage, scene: WechatScene) {
    return this.#share(thumbData, { scene, title, description, content: { webPage: url } });
  }

  async #share(picture: Uint8Array | undefined, message: WechatShareMessage): Promise<WechatShareResult> {
    const ready = await checkWechat(this.port);
    if (ready !== 'ready') return ready;
    const thumbnail = picture && (await fitThumbnail(picture));

    let stop = () => {};
    const reply = new Promise<WechatShareResult>((resolve) => {
      stop = this.port.onReply(({ type, errCode }) => {
        if (type === 'share') resolve(errCode === 0 ? 'sent' : 'canceledOrRejected');
      });
    });
    try {
      if (!(await this.port.share({ ...message, thumbnail }).catch(() => false))) return 'failed';
      return await withTimeout(30_000, reply).catch(() => 'sent' as const);
    } finally {
      stop();
    }
  }
}

/** In bytes. WeChat refuses shares with a larger thumbnail. */
const thumbnailLimit = 32_768;

/** Returns the picture in the best size and quality within `thumbnailLimit`; undefined if nothing fits. */
export async function fitThumbnail(
  bytes: Uint8Array,
  decode: (bytes: Uint8Array) => Promise<Pick<Picture, 'width' | 'toJpeg'> | undefined> = decodePicture,
): Promise<Uint8Array | undefined> {
  if (bytes.length === 0) return undefined;
  if (bytes.length <= thumbnailLimit) return bytes;
  const picture = await decode(bytes);
  if (!picture) return undefined;
  for (let { width } = picture; width > 24; width = Math.round(width * 0.75)) {
    // The lowest quality tells quickly whether this size can fit at all.
    const smallest = await picture.toJpeg(width, 25);
    if (smallest.length > thumbnailLimit) continue;
    for (const quality of [85, 75, 65, 55, 45, 35]) {
      const jpeg = await picture.toJpeg(width, quality);
      if (jpeg.length <= thumbnailLimit) return jpeg;
    }
    return smallest;
  }
  return undefined;
}
