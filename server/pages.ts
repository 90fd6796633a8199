import { QrMatrix } from '../src/app/core/widgets/qr_matrix.ts';
import { doors } from './seeds/doors.ts';
import { instruments, stations } from './seeds/health_devices.ts';

const titles: Record<string, string> = {
  'yhxy.html': '用户协议',
  'ysxy.html': '隐私政策',
  'velmoramzsm.html': '免责声明',
};

const page = (title: string, content: string) =>
  `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title><style>body{margin:20px;font:15px/1.8 system-ui;color:#333}</style>
<h2>${title}</h2>${content}`;

/** The web pages below "/pages/": QR codes to scan, and placeholders for the agreements on the product's web host. */
export function webPage(name: string): string | undefined {
  if (name === 'doors.html')
    return page('小区门禁', doors.map((door) => code(door.name, `qztkm_${door.id}`)).join(''));
  if (name === 'health.html') return page('健康小屋与设备', healthCodes());
  const title = titles[name];
  return title && page(title, `<p>这里是《${title}》的正文。正式版本以产品网站公布的内容为准。</p>`);
}

const healthCodes = () =>
  [
    ...stations.map(({ cabinName, cabinCode }) => code(cabinName, `cabin_${cabinCode}`)),
    ...Object.entries(instruments).map(([sign, name]) => code(name, `photo_${sign}`)),
    code('手表背面', 'AXW2-860123'),
    code('体重秤背面', 'HS20-00871'),
  ].join('');

/** The QR code of a door or device, to be scanned from the screen when trying the app. */
function code(name: string, text: string): string {
  const { size, modules = [] } = QrMatrix.encode(text) ?? {};
  const squares = modules.flatMap((row, y) =>
    row.flatMap((isDark, x) => (isDark ? [`M${x} ${y}h1v1h-1z`] : [])),
  );
  return `<p>${name}</p><svg width="220" viewBox="-2 -2 ${Number(size) + 4} ${Number(size) + 4}"><path d="${squares.join('')}"/></svg>`;
}
