import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HealthPulseReportListController } from '../controllers/health_pulse_report_list_controller';
import { HealthPulseReportListView } from '../views/health_pulse_report_list_view';

declare global {
  interface PageTypes {
    '/health/pulse-measurement/reports': { args?: { fileId?: Int64 | string } };
  }
}

export default page(HealthPulseReportListView, (entry) => entry.put(HealthPulseReportListController));
