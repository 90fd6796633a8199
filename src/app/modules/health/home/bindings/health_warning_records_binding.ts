import { page } from '@/app/core/navigation/entry';
import {
  HealthWarningRecordsController,
  type WarningArguments,
} from '../controllers/health_warning_records_controller';
import { HealthWarningRecordsView } from '../views/health_warning_records_view';

declare global {
  interface PageTypes {
    '/health/warning-records': { args?: WarningArguments };
  }
}

export default page(HealthWarningRecordsView, (entry) => entry.put(HealthWarningRecordsController));
