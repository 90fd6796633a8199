const inset = (name: string) =>
  Number.parseFloat(getComputedStyle(document.documentElement).getPropertyValue(name)) || 0;

/** The status bar's height in CSS pixels, for code that has to calculate; style sheets use `var(--top)`. */
export const getStatusBarHeight = () => inset('--top');
