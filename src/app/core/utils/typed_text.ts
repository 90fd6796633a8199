/** Full-width signs, as Chinese keyboards may type them, in their usual form: "１２。５" becomes "12.5". */
export const halfWidth = (text: string) =>
  text.replace(/[！-～]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) - 0xfee0)).replaceAll('。', '.');

export const digitsIn = (text: string) => halfWidth(text).replace(/\D/g, '');

/** A price without its sign and separators: "￥1,280.50" becomes "1280.50". Other words stay: "负1" isn't 1. */
export const decimalIn = (text: string) =>
  halfWidth(text)
    .replace(/^[\s￥¥]+/, '')
    .replace(/,(?=\d{3}(?!\d))/g, '');
