import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { toast } from '@/app/core/widgets/toast';
import type { HealthSignModel } from '@/app/data/models/health/health_sign';
import { getHealthSignRecords } from '@/app/data/providers/health_records';

/** All checks of one member, a year at a time. */
export class HealthSignHistoryController {
  readonly records: Loaded<HealthSignModel[]>;
  private chosenYear = '';

  constructor(entry: Entry<'/health/sign/history'>) {
    const relationId = JsonValue.intValue(entry.arg('relationId'));
    this.records = new Loaded(() => getHealthSignRecords(relationId));
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** The latest first. */
  get years(): string[] {
    const years = new Set(this.records.value?.map(({ yearText }) => yearText));
    return [...years].sort().reverse();
  }

  get selectedYear(): string {
    return this.years.includes(this.chosenYear) ? this.chosenYear : (this.years[0] ?? '');
  }

  get filteredRecords(): HealthSignModel[] {
    return this.records.value?.filter(({ yearText }) => yearText === this.selectedYear) ?? [];
  }

  chooseYear(year: string) {
    this.chosenYear = year;
  }

  openRecord({ cardId }: HealthSignModel) {
    if (cardId > 0) nav.push('/health/sign', { cardId, showHistory: false });
    else toast('当前记录缺少卡片ID');
  }
}
