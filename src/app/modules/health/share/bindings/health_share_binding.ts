import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HealthShareController } from '../controllers/health_share_controller';
import { HealthSharePage } from '../views/health_share_page';

declare global {
  interface PageTypes {
    '/health/share': { args?: { fileId?: Int64 } };
  }
}

export default page(HealthSharePage, (entry) => entry.put(HealthShareController));
