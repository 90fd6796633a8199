import { QrMatrix } from '../src/app/core/widgets/qr_matrix.ts';
import { doors } from './seeds/doors.ts';

const titles: Record<string, string> = {
  'yhxy.html': '用户协议',
  'ysxy.html': '隐私政策',
  'velmoramzsm.html': '免责声明',
};

const page = (title: string, content: string) =>
  `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title><style>body{margin:20px;font:15px/1.8 system-ui;color:#333}</style>
<h2>${title}</h2>${content}`;

/** The agreements live on the product's web host; here they only show that the right one opened. */
export function webPage(name: string): string | undefined {
  if (name === 'doors.html') return page('小区门禁', doors.map(doorCode).join(''));
  const title = titles[name];
  return title && page(title, `<p>这里是《${title}》的正文。正式版本以产品网站公布的内容为准。</p>`);
}

/** What hangs beside a door, to be held before the camera of whoever tries the app. */
function doorCode({ id, name }: (typeof doors)[number]): string {
  const { size, modules = [] } = QrMatrix.encode(`qztkm_${id}`) ?? {};
  const squares = modules.flatMap((row, y) =>
    row.flatMap((isDark, x) => (isDark ? [`M${x} ${y}h1v1h-1z`] : [])),
  );
  return `<p>${name}</p><svg width="220" viewBox="-2 -2 ${Number(size) + 4} ${Number(size) + 4}"><path d="${squares.join('')}"/></svg>`;
}
