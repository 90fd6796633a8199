import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { AppConfig } from '@/app/core/app_config';
import { services } from '@/app/core/services';
import { DioHttp } from '@/app/core/utils/dio_http';
import { asMap, encodeJson, isMap, type Json, parseInt64 } from '@/app/core/utils/json_value';
import { intRule, model, readJson, textRule } from '@/app/core/utils/readers';
import { type MallProduct, mallProduct, withSign } from '@/app/data/models/mall_product';
import { messageOr } from '@/app/data/models/response_model';
import { TokenService } from '@/app/data/services/token_service';
import { clock, withTimeout } from '@/platform/clock';
import { sendHttp, TransportFailure } from '@/platform/http_transport';

const marker = 'qztkm_';

/** Whether a scanned text is the code of a door. */
export const isDoorQrCode = (text: string): boolean => text.includes(marker);

/** The device behind a door's code, as digits; undefined when the code names none. */
export const doorDeviceOf = (text: string): string | undefined =>
  /^[:=]?(\d{1,128})/.exec(text.slice(text.indexOf(marker) + marker.length))?.[1];

export type DoorOpenResult =
  { isOpen: true; community: string; door: string; time: string } | { isOpen: false; message: string };

const limit = 15_000;
const trimmed = textRule({ trim: true });
const Opened = model({
  community: trimmed('communityName'),
  door: trimmed('deviceName'),
  time: trimmed('openTime'),
});

const refused = (message: string): DoorOpenResult => ({ isOpen: false, message });

/**
 * Asks the server to open a door. Never rejects and never retries. Doesn't use `DioHttp`, because it needs a shorter
 * timeout and reads the device's own answer from the response.
 */
export async function openDoor(device: string): Promise<DoorOpenResult> {
  const token = services.maybe(TokenService)?.token;
  const request = sendHttp({
    method: 'POST',
    url: `${AppConfig.server}property/access/user/open`,
    headers: {
      'Content-Type': 'application/json',
      ...(token && { Authorization: `Bearer ${token}` }),
    },
    body: encodeJson({
      deviceId: parseInt64(device) ?? device,
      requestId: bytesToHex(md5(utf8ToBytes(String(clock.now())))),
    }),
    sendTimeout: limit,
    receiveTimeout: limit,
  });
  try {
    const { status, text } = await withTimeout(limit, request, '开门请求超时，请稍后重试');
    if (status >= 500) return refused('网络异常，请稍后重试');
    const body = readJson(text);
    if (status !== 200 || !isMap(body)) return refused('设备响应异常，请稍后重试');
    if (!saysOpen(body)) return refused(messageOr(body.msg, '设备开门失败，请稍后重试'));
    return { isOpen: true, ...Opened.fromJson(body.data) };
  } catch (error) {
    if (typeof error === 'string') return refused(error);
    return refused(error instanceof TransportFailure ? '网络异常，请稍后重试' : '设备异常，请稍后重试');
  }
}

const isRefusal = (word: unknown) =>
  ['false', 'fail', 'failed', 'error'].includes(String(word ?? '').toLowerCase());

/**
 * Whether the door was opened. The device's answer is nested in the server's, and that in the envelope. The innermost
 * one that says anything decides.
 */
function saysOpen(body: Json): boolean {
  const outer = asMap(body.data);
  const { result, resultCode } = asMap(outer.data);
  const code = String(resultCode ?? '');
  if ((code && code !== '0') || isRefusal(result)) return false;
  if (code && String(result).toLowerCase() === 'success') return true;
  const flag = outer.success ?? body.success;
  if (typeof flag === 'boolean') return flag;
  if (isRefusal(outer.result ?? body.result)) return false;
  if (/失败|异常|离线|无权限|error|fail/i.test(String(body.msg ?? ''))) return false;
  return ['0', '200'].includes(String(body.code ?? '0'));
}

const idKeys = [
  'productId',
  'product_id',
  'goodsId',
  'goods_id',
  'groupProductId',
  'group_product_id',
  'groupId',
  'group_id',
  'id',
];
const text = textRule({ pick: 'filled', trim: true });
const id = intRule({ pick: 'nonZero' });

/** Finds the products in a response, however they are nested: every object with an id and a name is one. */
function productsIn(value: unknown): MallProduct[] {
  if (Array.isArray(value)) return value.flatMap(productsIn);
  if (!isMap(value)) return [];
  const productId = id(...idKeys)(value);
  const title = text('productName', 'goodsName', 'title', 'name')(value);
  const shopName = text('merchantName', 'shopName', 'storeName', 'tenantName')(value);
  const product = mallProduct({
    productId,
    title,
    subtitle: shopName,
    shopName: shopName || '到店团购',
    price: withSign(
      textRule({ trim: true })(
        'productPriceNow',
        'salePrice',
        'price',
        'amount',
        'lowestPrice',
        'productPrice',
      )(value),
    ),
    image: text('productImage', 'productImg', 'coverImage', 'imageUrl', 'image', 'picture', 'pic')(value),
    tenantId: id('tenantId', 'tenant_id', 'merchantId', 'shopId', 'storeId')(value) || productId,
    employeeId: productId,
    label: '推荐',
  });
  return [...(productId > 0 && title ? [product] : []), ...Object.values(value).flatMap(productsIn)];
}

/** Recommended products, shown below the result of opening a door. */
export async function getDoorRecommendations(): Promise<MallProduct[]> {
  const data = { user_id: String(TokenService.userId), top_k: 3 };
  const reply = await DioHttp.post('mcp/api/recommend/user', { data, extra: { onlyReads: true } });
  const payload = reply.data ?? reply.rows;
  return productsIn(asMap(payload).recommendedProducts ?? payload);
}
