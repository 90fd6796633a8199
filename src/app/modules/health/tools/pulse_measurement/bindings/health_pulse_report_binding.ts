import { page } from '@/app/core/navigation/entry';
import type { Json } from '@/app/core/utils/json_value';
import { HealthPulseReportController } from '../controllers/health_pulse_report_controller';
import { HealthPulseReportView } from '../views/health_pulse_report_view';

declare global {
  interface PageTypes {
    /** The report as the server describes it. */
    '/health/pulse-measurement/report': { args?: { report?: Json } };
  }
}

export default page(HealthPulseReportView, (entry) => entry.put(HealthPulseReportController));
