import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HealthReportController } from '../controllers/health_report_controller';
import { HealthReportView } from '../views/health_report_view';

declare global {
  interface PageTypes {
    '/health/report': { args?: { relationId?: Int64 | string }; result: undefined };
  }
}

export default page(HealthReportView, (entry) => {
  entry.put(HealthReportController);
});
