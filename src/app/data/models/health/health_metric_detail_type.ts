/**
 * The metrics that have a chart, in the order of the menu on the chart's page. `measureWords` says how screen readers
 * read their units.
 */
export const healthMetrics = {
  heartRate: { title: '心率', unit: 'bpm' },
  bmi: { title: 'BMI', unit: '' },
  bloodOxygen: { title: '血氧', unit: 'HbO2' },
  bloodPressure: { title: '血压', unit: 'mmHg' },
  bloodSugar: { title: '血糖', unit: 'mmol/L' },
  temperature: { title: '体温', unit: '°C' },
  sleep: { title: '睡眠', unit: '小时' },
  steps: { title: '步数', unit: '步' },
} as const;

export type HealthMetricDetailType = keyof typeof healthMetrics;

/** Shown for a missing value. */
export const noValue = '--';
