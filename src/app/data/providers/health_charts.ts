import { type DayRange, dayText } from '@/app/core/utils/days';
import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import type { Int64, Json } from '@/app/core/utils/json_value';
import { type HealthChart, readChart } from '@/app/data/models/health/health_chart';
import type { HealthMetricDetailType } from '@/app/data/models/health/health_metric_detail_type';
import { memberId } from './health';

const timeTypes = { 日: 'day', 周: 'week', 月: 'month', 年: 'year' };
export type MetricRange = keyof typeof timeTypes;

/** The server's name for each metric. Some have another name in the chart of a single day. */
const fields: Record<HealthMetricDetailType, [byDay: string, inOneDay?: string]> = {
  bloodPressure: ['bp'],
  bloodSugar: ['glu', 'blood_sugar'],
  bloodOxygen: ['sign_oxygen', 'oxygen'],
  heartRate: ['sign_heart_rate', 'heart_rate'],
  bmi: ['bmi'],
  temperature: ['temperature'],
  sleep: ['sleep_duration', 'sleep'],
  steps: ['pedometer'],
};

interface ChartQuestion {
  metric: HealthMetricDetailType;
  /** Undefined for days that the resident picked: the server only takes those in a request for a week. */
  range?: MetricRange;
  days: DayRange;
  /** 0 for the resident. */
  relativeId: Int64;
}

/** Loads the chart of one metric of a family member. */
export async function getHealthChart(question: ChartQuestion): Promise<HealthChart> {
  const { metric, days, relativeId } = question;
  // The call for sleep takes no member: for a relative, it would return the resident's own sleep.
  const isOwnSleep = metric === 'sleep' && relativeId <= 0;
  const { data, rows } = requireSignIn(
    await (isOwnSleep ? getHealthSleepData(days) : getHealthChartLine(question)),
  );
  return readChart(data ?? rows, metric);
}

function getHealthSleepData({ start, end }: DayRange) {
  const queryParameters = { startDate: dayText(start), endDate: dayText(end) };
  return DioHttp.get('front/health/data/sleep', { queryParameters });
}

function getHealthChartLine({ metric, range = '周', days, relativeId }: ChartQuestion) {
  const { start, end } = days;
  const [byDay, inOneDay = byDay] = fields[metric];
  const hasDays = range === '周' || range === '月';
  const data: Json = {
    field: range === '日' ? inOneDay : byDay,
    timeType: timeTypes[range],
    specificDate: dayText(end),
    year: String(end.getFullYear()),
    month: dayText(end).slice(0, 7),
    relativeId: memberId(relativeId),
    ...(hasDays && { startDate: dayText(start), endDate: dayText(end) }),
  };
  return DioHttp.post('health/front/chart/line', { data, extra: { onlyReads: true } });
}
