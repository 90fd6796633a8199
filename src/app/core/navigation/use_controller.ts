import { createContext, useContext } from 'react';
import type { Type } from '@/app/core/services';
import type { Entry } from './entry';

export const EntryContext = createContext<Entry | undefined>(undefined);

/** The entry of the page around a component, or of the page that opened its dialog. `Name` types the arguments. */
export function useEntry<Name extends string = string>(): Entry<Name> {
  const entry = useContext(EntryContext);
  if (!entry) throw new Error('useEntry needs a page around it');
  return entry as unknown as Entry<Name>;
}

/** The page's controller of that class, or the permanent service. */
export const useController = <T>(type: Type<T>): T => useEntry().find(type);
