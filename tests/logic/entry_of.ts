import { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';

/**
 * The entry of a page that was opened with `args`, for the constructor of its controller. `changes` replaces members of
 * the entry, such as `find`.
 */
export function entryOf<Name extends string>(args?: unknown, changes: object = {}): Entry<Name> {
  const entry = new Entry('/test/page', () => null, args as never, {}, undefined, nav);
  Object.defineProperties(entry, Object.getOwnPropertyDescriptors(changes));
  return entry as unknown as Entry<Name>;
}
