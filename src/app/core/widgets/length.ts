/** A number counts in units of the 375 wide design; a text is any CSS length, such as `var(--icon)`. */
export type Length = number | string;

/** `sp` is the unit for font sizes. */
export const length = (value: Length, unit: 'w' | 'sp' = 'w'): string =>
  typeof value === 'number' ? `calc(${value} * var(--${unit}))` : value;
