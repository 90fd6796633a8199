import { makeAutoObservable, observableRef } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { stopIfLeft } from '@/app/core/navigation/stop_if_left';
import { type Int64, type Json, JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { toast } from '@/app/core/widgets/toast';
import { getHealthDeviceReportDetail, getHealthDeviceReports } from '@/app/data/providers/health_devices';
import { readRowReportId } from './read_report_id';

/** The pulse reports of one archive; without an id, of the resident's own. */
export class HealthPulseReportListController {
  readonly reports: Loaded<Json[]>;
  /** The row whose report is being loaded. */
  opening?: Json = undefined;

  constructor(entry: Entry<'/health/pulse-measurement/reports'>) {
    const fileId = JsonValue.intValue(entry.args?.fileId);
    this.reports = new Loaded(() => getHealthDeviceReports(fileId));
    makeAutoObservable(this, { opening: observableRef }, { autoBind: true });
  }

  openReport = once(async (row: Json) => {
    const id: Int64 = readRowReportId(row);
    if (id <= 0) return toast('报告信息异常，无法查看详情');
    this.opening = row;
    try {
      const report = await stopIfLeft(getHealthDeviceReportDetail(id));
      nav.push('/health/pulse-measurement/report', { report });
    } finally {
      this.opening = undefined;
    }
  });
}
