/** What the lists and pages of the neighbours' life offer when they couldn't be loaded. */
export const errorTexts = { retryText: '重新加载' };
