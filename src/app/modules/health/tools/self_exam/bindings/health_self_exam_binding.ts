import { page } from '@/app/core/navigation/entry';
import { HealthSelfExamView } from '../views/health_self_exam_view';

export default page(HealthSelfExamView);
