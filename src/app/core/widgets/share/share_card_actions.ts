import { toast } from '@/app/core/widgets/toast';
import {
  type WechatScene,
  type WechatShareResult,
  WechatShareService,
} from '@/app/data/services/wechat_share_service';
import { clock } from '@/platform/clock';
import { photoAlbum } from '@/platform/photo_album';

/** Pixels of the PNG per unit of the card's `viewBox`. */
const scale = 3;

/** Draws the card as a PNG. Pictures inside it have to be data URLs, since an SVG image can't load others. */
export async function cardToPng(card: SVGSVGElement): Promise<Uint8Array> {
  const { width, height } = card.viewBox.baseVal;
  const copy = card.cloneNode(true) as SVGSVGElement;
  copy.setAttribute('width', String(width * scale));
  copy.setAttribute('height', String(height * scale));
  const image = new Image();
  image.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(copy))}`;
  await image.decode();
  const canvas = document.createElement('canvas');
  canvas.width = width * scale;
  canvas.height = height * scale;
  const context = canvas.getContext('2d');
  context?.drawImage(image, 0, 0);
  context?.scale(scale, scale);
  for (const picture of card.querySelectorAll('image')) if (context) await drawAgain(picture, context);
  const png = await new Promise<Blob | null>((done) => canvas.toBlob(done));
  if (!png) throw new Error('the phone could not draw the card');
  return new Uint8Array(await png.arrayBuffer());
}

/** Draws a picture of the card again, on top: iPhones before iOS 26 draw an SVG before its pictures have loaded. */
async function drawAgain(place: SVGImageElement, context: CanvasRenderingContext2D) {
  const picture = new Image();
  picture.src = place.href.baseVal;
  await picture.decode().catch(() => undefined);
  if (!picture.width) return;
  const { x, y, width, height } = place.getBBox();
  // Its middle fills the place, like `preserveAspectRatio="xMidYMid slice"`.
  const zoom = Math.max(width / picture.width, height / picture.height);
  const [wide, high] = [width / zoom, height / zoom];
  const [left, top] = [(picture.width - wide) / 2, (picture.height - high) / 2];
  context.drawImage(picture, left, top, wide, high, x, y, width, height);
}

const reasons: Partial<Record<WechatShareResult, string>> = {
  notSupported: '当前版本暂不支持微信分享',
  notConfigured: '微信AppID未配置',
  registrationFailed: '微信初始化失败，请检查微信配置',
  notInstalled: '请先安装微信',
  canceledOrRejected: '微信分享已取消',
};

/** The message for the resident when sharing has failed. */
export const shareFailure = (result: WechatShareResult, scene: WechatScene) =>
  reasons[result] ?? `${scene === 'chat' ? '微信' : '朋友圈'}分享失败，请稍后重试`;

/** Shares the card as a picture. Resolves to whether it was sent; if not, a toast says why. */
export async function shareCard(card: SVGSVGElement, scene: WechatScene): Promise<boolean> {
  const result = await cardToPng(card)
    .then((png) => WechatShareService.to.shareImage(png, scene))
    .catch(() => 'failed' as const);
  if (result === 'sent') return true;
  toast(shareFailure(result, scene));
  return false;
}

/** Saves the card to the phone's album. `cardName` is its name in the message if that isn't allowed. */
export async function saveCard(card: SVGSVGElement, namePrefix: string, cardName: string) {
  try {
    const png = await cardToPng(card);
    const isSaved = await photoAlbum.save(png, `${namePrefix}_${clock.now()}.png`);
    toast(isSaved ? '二维码已保存到本地' : `未获得相册访问权限，${cardName}未保存`);
  } catch {
    toast('保存失败，请稍后重试');
  }
}
