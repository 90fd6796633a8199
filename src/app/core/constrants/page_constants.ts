/**
 * The measures that screens share, for inline styles. The values stand in `core/theme/tokens.css` and grow with the
 * screen; code that has to calculate takes `unit` from `core/theme/scaling.ts`.
 */
export const PageConstants = {
  smallBoxSize: 'var(--small-gap)',
  boxSize: 'var(--gap)',
  smallIconSize: 'var(--small-icon)',
  iconSize: 'var(--icon)',
  middleIconSize: 'var(--middle-icon)',
  bigIconSize: 'var(--big-icon)',
  iconSize25: 'var(--icon-25)',
  largeIconSize: 'var(--large-icon)',
  radioSize: 'var(--icon)',
  radioInnerSize: 'var(--small-icon)',
  smallBorderRadiusSize: 'var(--r-tag)',
  borderRadiusSize: 'var(--r-card)',
  bigBorderRadiusSize: 'var(--r-sheet)',
  inputLabelWidth: 'var(--input-label)',
  smallInputHeight: 'var(--small-input)',
  inputHeight: 'var(--input)',
  bigInputHeight: 'var(--big-input)',
  itemHeight: 'var(--item)',
  topBarHeight: 'var(--top-bar)',
  navigationBarHeight: 'var(--navigation-bar)',
  bottomBarInnerHeight: 'var(--bottom-bar-inner)',
  bottomBarHeight: 'var(--bottom-bar)',
  bottomFixedMargin: 'var(--bottom-fixed)',
  bottomPopHeight: 'var(--bottom-pop)',
  userAvatarCircleSize: 'var(--avatar)',
} as const;

export const PageFontConstants = {
  miniFontSize: 'var(--t-mini)',
  smallFontSize: 'var(--t-small)',
  normalFontSize: 'var(--t-body)',
  tabFontSize: 'var(--t-lead)',
  pageTitleFontSize: 'var(--t-title)',
  bigFontSize: 'var(--t-big)',
  largeFontSize: 'var(--t-large)',
  fontGapSize: 'var(--small-gap)',
  fontBigGapSize: 'var(--middle-gap)',
} as const;

export const PagePaddingConstants = {
  normalPadding: 'var(--gap)',
  middlePadding: 'var(--middle-gap)',
  bignormalPadding: 'var(--big-gap)',
  maxPadding: 'var(--max-gap)',
  lagerMaxPadding: 'var(--larger-max-gap)',
} as const;
