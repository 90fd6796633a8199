import { page } from '@/app/core/navigation/entry';
import type { HealthRelationModel } from '@/app/data/models/health/health_relation_model';
import { type ArchiveArguments, HealthArchiveController } from '../controllers/health_archive_controller';
import { HealthArchiveView } from '../views/health_archive_view';

declare global {
  interface PageTypes {
    '/health/archive': { args?: ArchiveArguments; result: HealthRelationModel };
  }
}

export default page(HealthArchiveView, (entry) => entry.put(HealthArchiveController));
