import { page } from '@/app/core/navigation/entry';
import { HealthSelfExamCaptureController } from '../controllers/health_self_exam_capture_controller';
import { HealthSelfExamCaptureView } from '../views/health_self_exam_capture_view';

declare global {
  interface PageTypes {
    /** "face", "tongue" or "eye". */
    '/health/self-exam/capture': { args?: { type?: string } };
  }
}

export default page(HealthSelfExamCaptureView, (entry) => entry.put(HealthSelfExamCaptureController));
