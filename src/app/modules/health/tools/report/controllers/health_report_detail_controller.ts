import type { Entry } from '@/app/core/navigation/entry';
import { Failure } from '@/app/core/utils/failure';
import { JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import type { HealthReportModel } from '@/app/data/models/health/health_report';
import { getHealthReportDetail } from '@/app/data/providers/health_records';

export class HealthReportDetailController {
  readonly report: Loaded<HealthReportModel>;

  constructor(entry: Entry<'/health/report/detail'>) {
    const id = JsonValue.intValue(entry.arg('id'));
    this.report = new Loaded(async () => {
      const report = id > 0 ? await getHealthReportDetail(id) : undefined;
      // A report's own data may lack its id.
      if (!report?.id && !report?.fileUrls.length) throw new Failure('报告不存在');
      return report;
    });
    this.report.value = entry.args?.report;
  }

  onInit() {
    this.report.refresh();
  }
}
