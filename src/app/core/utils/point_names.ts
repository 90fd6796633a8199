/** What residents' points are called. The names differ from screen to screen on purpose. */
export const crystals = '原晶';
export const giftCrystals = '元晶';
export const beans = '爱豆';
