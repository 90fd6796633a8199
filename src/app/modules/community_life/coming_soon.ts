/** The toast of buttons whose page doesn't exist yet. */
export const comingSoon = '功能建设中，敬请期待';
