import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { JsonValue } from '@/app/core/utils/json_value';
import { PagedList } from '@/app/core/utils/paged_list';
import { toast } from '@/app/core/widgets/toast';
import type { HealthAssessModel } from '@/app/data/models/health/health_assess';
import { getHealthAssessRecords } from '@/app/data/providers/health_records';

export class HealthAssessHistoryController {
  readonly records: PagedList<HealthAssessModel>;

  constructor(entry: Entry<'/health/assess/history'>) {
    const relationId = JsonValue.intValue(entry.arg('relationId'));
    this.records = new PagedList((page) => getHealthAssessRecords(page, relationId), { end: 'total' });
  }

  openRecord = (assess: HealthAssessModel) => {
    if (assess.id > 0) nav.push('/health/assess', { assessId: assess.id, assess, showHistory: false });
    else toast('当前记录缺少评估ID');
  };
}
