/** What a button says whose page isn't there yet. */
export const comingSoon = '功能建设中，敬请期待';
