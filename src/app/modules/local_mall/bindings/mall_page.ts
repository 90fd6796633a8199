import type { ComponentType } from 'react';
import { type Entry, page } from '@/app/core/navigation/entry';
import { LocalMallLogic } from '../controllers/local_mall_logic';

/** A page of the mall: it shares the mall's state with the others, and may have work of its own. */
export const mallPage = (view: ComponentType, controller?: new (entry: never) => object) =>
  page(view, (entry: Entry) => {
    entry.put(LocalMallLogic);
    if (controller) entry.put(controller);
  });
