import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HealthSignController } from '../controllers/health_sign_controller';
import { HealthSignView } from '../views/health_sign_view';

declare global {
  interface PageTypes {
    /** The check with `cardId`, else the latest one of a member; without `relationId`, the resident's. */
    '/health/sign': {
      args?: { relationId?: Int64 | string; cardId?: Int64 | string; showHistory?: boolean };
      result: undefined;
    };
  }
}

export default page(HealthSignView, (entry) => {
  entry.put(HealthSignController);
});
