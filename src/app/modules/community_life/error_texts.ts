/** Error texts shared by the lists and pages of `community_life`. */
export const errorTexts = { retryText: '重新加载' };
