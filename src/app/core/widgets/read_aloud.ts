/**
 * Props for an element that screen readers should read as `words`, such as "22元，原价28元" for numbers in different sizes.
 * iPhones support the role "text"; other phones use "img".
 */
export const readAs = (words: string) => ({ role: 'text img', 'aria-label': words });

/** A price as somebody would say it: "¥1,280.50/2小时" is "1280.5元每2小时". */
export const priceWords = (price: string): string =>
  price
    .replace(/\d[\d.,]*/g, (figure) => String(Number(figure.replaceAll(',', ''))))
    .replace(/[¥￥]\s*([\d.-]+万?)/, '$1元')
    .replace('/', '每');

/** The same for a price, and the original price if there is one. */
export const readAsPrice = (price: string, old = '') =>
  readAs([price, old && `原价${old}`].filter(Boolean).map(priceWords).join('，'));

const figures: [RegExp, string][] = [
  [/(\d+)\/(\d+)/, '高压$1，低压$2'],
  [/mmHg/, '毫米汞柱'],
  [/mmol\/L/, '毫摩尔每升'],
  [/bpm|BMP/, '次每分钟'],
  [/%?\s*HbO2/i, '%'],
  [/°C/, '摄氏度'],
  [/kg\/m\^2/, ''],
  [/--.*/, '暂无数据'],
];

/** What was measured, as a doctor would say it: "血压 114/72 mmHg" is "血压 高压114，低压72 毫米汞柱". */
export const measureWords = (text: string): string =>
  figures.reduce((words, [shown, said]) => words.replace(shown, said), text);
