import { openOutside } from '@/platform/app_info';
import { systemName } from '@/platform/native';
import { readPhoneMaker } from '@/platform/phone_maker';
import { settings } from '@/settings';

/** The app stores of phone makers: a link that opens the store's app, then the store's web page. */
const stores: [words: RegExp, links: string[]][] = [
  [/huawei/, ['appmarket://details?id=', 'https://appgallery.huawei.com/search/']],
  [/xiaomi|redmi|blackshark/, ['mimarket://details?id=', 'https://app.mi.com/details?id=']],
  [
    /oppo|realme|oneplus/,
    ['oppomarket://details?packagename=', 'https://store.oppomobile.com/search.html?keyword='],
  ],
  [/vivo|iqoo/, ['vivomarket://details?id=', 'https://h5.appstore.vivo.com.cn/?package=']],
  [/honor/, ['honormarket://details?id=']],
];
/** Whether an address leads to a web page or an app store. Any other could run a script in the app. */
const isDownload = (address: string) =>
  /^(https?|itms-appss?|(app|mi|oppo|vivo|honor)?market):/i.test(address);

const anyStore = ['market://details?id=', 'https://sj.qq.com/appdetail/'];

/** Finds the app by its name, as iPhones' store doesn't open it by `applicationId`. */
const appStore =
  'itms-apps://search.itunes.apple.com/WebObjects/MZSearch.woa/wa/search?media=software&term=澄屿坊';

/** Opens the download address, or else the first app store that responds. Resolves to false when nothing opens. */
export async function openAppUpdateUrl(url: string): Promise<boolean> {
  const address = url.trim();
  const isApple = systemName() === 'iOS';
  // The server has one address for all phones, but iPhones can't install Android's packages.
  const isUsable = isDownload(address) && !(isApple && /\.apk\b/i.test(address));
  if (isUsable && (await openOutside(address))) return true;
  if (isApple) return openOutside(appStore);
  const maker = await readPhoneMaker();
  const own = stores.find(([words]) => words.test(maker))?.[1] ?? [];
  for (const prefix of [...own, ...anyStore]) {
    if (await openOutside(prefix + encodeURIComponent(settings.applicationId))) return true;
  }
  return false;
}
