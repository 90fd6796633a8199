import { page } from '@/app/core/navigation/entry';
import { HealthSelfExamRecordsController } from '../controllers/health_self_exam_records_controller';
import { HealthSelfExamRecordsView } from '../views/health_self_exam_records_view';

declare global {
  interface PageTypes {
    '/health/self-exam/records': { args?: { type?: string } };
  }
}

export default page(HealthSelfExamRecordsView, (entry) => entry.put(HealthSelfExamRecordsController));
