/** A number counts in units of the 375 wide design; a text is any CSS length, such as `var(--icon)`. */
export type Length = number | string;

export const length = (value: Length): string =>
  typeof value === 'number' ? `calc(${value} * var(--w))` : value;
