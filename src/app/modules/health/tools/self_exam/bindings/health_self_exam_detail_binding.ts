import { page } from '@/app/core/navigation/entry';
import {
  type ExamDetailArguments,
  HealthSelfExamDetailController,
} from '../controllers/health_self_exam_detail_controller';
import { HealthSelfExamDetailView } from '../views/health_self_exam_detail_view';

declare global {
  interface PageTypes {
    '/health/self-exam/detail': { args?: ExamDetailArguments };
  }
}

export default page(HealthSelfExamDetailView, (entry) => entry.put(HealthSelfExamDetailController));
