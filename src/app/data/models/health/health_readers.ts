import { countRule, intRule, textRule } from '@/app/core/utils/readers';

/** How the server's health records are read: blanks and "null" are gaps, and the next key may know better. */
export const text = textRule({ pick: 'filled', trim: true, nullText: true });
export const textOr = (fallback: string) =>
  textRule({ pick: 'filled', trim: true, nullText: true, fallback });
/** 0 for none. */
export const id = intRule({ pick: 'readable', reals: 'round' });
export const count = countRule({ pick: 'readable', reals: 'round' });
