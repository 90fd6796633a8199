import { page } from '@/app/core/navigation/entry';
import { HealthReportUploadController } from '../controllers/health_report_upload_controller';
import { HealthReportUploadView } from '../views/health_report_upload_view';

declare global {
  interface PageTypes {
    /** True when a report was uploaded. */
    '/health/report/upload': { args?: { voiceTitle?: string; voiceDate?: string }; result: true };
  }
}

export default page(HealthReportUploadView, (entry) => {
  entry.put(HealthReportUploadController);
});
