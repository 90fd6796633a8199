import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { JsonValue } from '@/app/core/utils/json_value';
import { PagedList } from '@/app/core/utils/paged_list';
import { toast } from '@/app/core/widgets/toast';
import type { HealthWesternCheckRecordModel } from '@/app/data/models/health/health_western_check';
import { getWesternCheckRecordList } from '@/app/data/providers/health_records';

export class HealthWesternCheckController {
  readonly records: PagedList<HealthWesternCheckRecordModel>;

  constructor(entry: Entry<'/health/western-check'>) {
    const relationId = JsonValue.intValue(entry.arg('relationId'));
    this.records = new PagedList((page) => getWesternCheckRecordList(page, relationId), { end: 'total' });
  }

  openRecord = ({ id }: HealthWesternCheckRecordModel) => {
    if (id) nav.push('/health/western-check/detail', { id });
    else toast('报告信息异常，无法查看详情');
  };
}
