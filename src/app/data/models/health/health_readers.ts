import { countRule, intRule, textRule } from '@/app/core/utils/readers';

/** For health records: if a text is blank or "null", the next key is tried. */
export const text = textRule({ pick: 'filled', trim: true, nullText: true });
export const textOr = (fallback: string) =>
  textRule({ pick: 'filled', trim: true, nullText: true, fallback });
/** 0 for none. */
export const id = intRule({ pick: 'readable', reals: 'round' });
export const count = countRule({ pick: 'readable', reals: 'round' });
