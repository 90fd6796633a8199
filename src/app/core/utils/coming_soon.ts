/** The toast for pages and actions that don't exist yet. */
export const comingSoon = '功能建设中，敬请期待';
