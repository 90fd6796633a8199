import { compareStructural, reaction } from 'mobx';
import type { StackItem } from '@/app/core/navigation/stack_item';
import { services } from '@/app/core/services';
import { AppLocationService } from '@/app/data/services/app_location_service';

/** Calls `refresh` when the place changes for which the app shows content, until `page` closes. */
export function followPlace(page: StackItem, refresh: () => unknown) {
  const where = () => {
    const { latitude, longitude } = services.maybe(AppLocationService)?.currentLocation ?? {};
    return [latitude, longitude];
  };
  page.result.finally(reaction(where, refresh, { equals: compareStructural }));
}
