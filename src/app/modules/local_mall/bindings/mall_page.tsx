import type { ComponentType } from 'react';
import { type Entry, page } from '@/app/core/navigation/entry';
import { useEntry } from '@/app/core/navigation/use_controller';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { NotReady } from '../widgets/not_ready';

const hasAny = (entry: Entry, keys: string[]) => keys.some((key) => entry.arg(key) !== undefined);

/** For pages that go on with what another has put together: the assistant may open any page, and knows nothing of that. */
export const given = (View: ComponentType, ...keys: string[]) =>
  function Given() {
    return hasAny(useEntry(), keys) ? <View /> : <NotReady />;
  };

/**
 * A page of the mall: it shares the mall's state with the others, and may have work of its own. `about` is the argument
 * without which there is nothing to show.
 */
export const mallPage = (view: ComponentType, controller?: new (entry: never) => object, about?: string) =>
  page(about ? given(view, about) : view, (entry: Entry) => {
    entry.put(LocalMallLogic);
    if (controller && (!about || hasAny(entry, [about]))) entry.put(controller);
  });
