import { page } from '@/app/core/navigation/entry';
import {
  HealthMetricDetailController,
  type MetricArguments,
} from '../controllers/health_metric_detail_controller';
import { HealthMetricDetailView } from '../views/health_metric_detail_view';

declare global {
  interface PageTypes {
    '/health/metric/detail': { args?: MetricArguments };
  }
}

export default page(HealthMetricDetailView, (entry) => entry.put(HealthMetricDetailController));
