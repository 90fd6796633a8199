import type { ComponentType } from 'react';
import { type Entry, page } from '@/app/core/navigation/entry';
import { useEntry } from '@/app/core/navigation/use_controller';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { NotReady } from '../widgets/not_ready';

const hasAny = (entry: Entry, keys: string[]) => keys.some((key) => entry.arg(key) !== undefined);

/** For pages that need arguments from another page. The assistant may open them without, and gets `NotReady`. */
export const requireArguments = (View: ComponentType, ...keys: string[]) =>
  function Given() {
    return hasAny(useEntry(), keys) ? <View /> : <NotReady />;
  };

/**
 * A page of the mall, with the shared `LocalMallLogic` and possibly a controller of its own. `about` names an argument
 * that the page needs: without it, the page shows `NotReady`.
 */
export const mallPage = (view: ComponentType, controller?: new (entry: never) => object, about?: string) =>
  page(about ? requireArguments(view, about) : view, (entry: Entry) => {
    entry.put(LocalMallLogic);
    if (controller && (!about || hasAny(entry, [about]))) entry.put(controller);
  });
