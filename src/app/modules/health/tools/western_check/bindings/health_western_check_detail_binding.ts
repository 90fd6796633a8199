import { page } from '@/app/core/navigation/entry';
import { HealthWesternCheckDetailController } from '../controllers/health_western_check_detail_controller';
import { HealthWesternCheckDetailView } from '../views/health_western_check_detail_view';

declare global {
  interface PageTypes {
    '/health/western-check/detail': { args: { id: string }; result: undefined };
  }
}

export default page(HealthWesternCheckDetailView, (entry) => {
  entry.put(HealthWesternCheckDetailController);
});
