import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import type { HealthReportModel } from '@/app/data/models/health/health_report';
import { HealthReportDetailController } from '../controllers/health_report_detail_controller';
import { HealthReportDetailView } from '../views/health_report_detail_view';

declare global {
  interface PageTypes {
    /** `report` is shown until the server's version has loaded. */
    '/health/report/detail': { args: { id: Int64 | string; report?: HealthReportModel }; result: undefined };
  }
}

export default page(HealthReportDetailView, (entry) => {
  entry.put(HealthReportDetailController);
});
