import { toast } from '@/app/core/widgets/toast';
import { openOutside } from '@/platform/app_info';
import { writeClipboard } from '@/platform/clipboard';
import { settings } from '@/settings';
import { decimalText } from './common';
import type { MapPoint } from './map_projection';
import { halfWidth } from './typed_text';

/** Opens the first address that another app accepts; resolves to whether one did. */
async function openFirst(...addresses: string[]): Promise<boolean> {
  for (const address of addresses) if (await openOutside(address)) return true;
  return false;
}

/** Opens the phone's keypad with the first number in the text; the resident still has to press the green button. */
export async function dial(phone: string, failed = '无法拨打电话') {
  const numbers = halfWidth(phone).replace(/(7\s*[天*×x]+\s*)?24\s*(小时|h)/gi, '');
  const [first = ''] = numbers.split(/(?<=\d\D*)[/、,;]|(?<=\d{7})\s+(?=\d)/);
  // At the comma, the phone waits a moment before it dials the extension.
  const number = first.replace(/(?<=\d\D*)转|(?<=\d{7})-/, ',').replace(/[^\d+*#,]/g, '');
  if (!number) return toast('暂无联系电话');
  if (!(await openFirst(`tel:${number.replaceAll('#', '%23')}`))) toast(failed);
}

type NamedPlace = MapPoint & { name: string };

async function openPlace(
  { latitude, longitude, name }: NamedPlace,
  failed: string,
  linkTo: (point: string, label: string) => string,
) {
  if (!latitude || !longitude) return toast('暂无导航地址');
  const label = encodeURIComponent(name);
  const opened = await openFirst(
    settings.mapLinks + linkTo(`${decimalText(longitude)},${decimalText(latitude)}`, label),
    `geo:${latitude},${longitude}?q=${latitude},${longitude}${label && `(${label})`}`,
  );
  if (!opened) toast(failed);
}

/** Shows the way to a place in the map app. */
export const openNavigation = (place: NamedPlace, failed = '打开导航失败') =>
  openPlace(place, failed, (point, label) => `navigation?to=${point},${label}&mode=car&policy=1`);

/** Shows a place in the map app, where the resident chooses how to get there. */
export const openOnMap = (place: NamedPlace, failed = '打开导航失败') =>
  openPlace(place, failed, (point, label) => `marker?position=${point}&name=${label}`);

/** Looks an address up in the map app. */
export async function searchOnMap(address: string) {
  const keyword = encodeURIComponent(address.trim());
  if (!keyword) return toast('服务地址为空');
  if (!(await openFirst(`${settings.mapLinks}search?keyword=${keyword}`, `geo:0,0?q=${keyword}`)))
    toast('无法打开地图');
}

/** Copies a text to the clipboard and shows whether that worked. */
export async function copyText(text: string, done = '复制成功', tell: (result: string) => void = toast) {
  try {
    await writeClipboard(text);
    tell(done);
  } catch {
    tell('复制失败，请重试');
  }
}
