import { page } from '@/app/core/navigation/entry';
import type { DayRange } from '@/app/core/utils/days';
import { HealthMetricDateRangeView } from '../views/health_metric_date_range_view';

declare global {
  interface PageTypes {
    '/health/metric/date-range': { args?: { selectedRange?: DayRange }; result: DayRange };
  }
}

export default page(HealthMetricDateRangeView);
