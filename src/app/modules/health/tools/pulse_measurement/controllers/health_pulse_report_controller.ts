import type { Entry } from '@/app/core/navigation/entry';
import { type PulseReport, readPulseReport } from '@/app/data/models/health/pulse_report';

export class HealthPulseReportController {
  readonly report: PulseReport;

  constructor(entry: Entry<'/health/pulse-measurement/report'>) {
    this.report = readPulseReport(entry.args?.report);
  }
}
