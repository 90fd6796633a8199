import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { type Int64, JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { getHealthSignInfo, getHealthSignRecordDetail } from '@/app/data/providers/health_records';

/** The vital signs that were taken at one time. */
export class HealthSignController {
  readonly record = new Loaded(() =>
    this.cardId > 0 ? getHealthSignRecordDetail(this.cardId) : getHealthSignInfo(this.relationId),
  );
  readonly showHistory: boolean;
  private readonly relationId: Int64;
  private readonly cardId: Int64;

  constructor(entry: Entry<'/health/sign'>) {
    this.relationId = JsonValue.intValue(entry.arg('relationId'));
    this.cardId = JsonValue.intValue(entry.arg('cardId'));
    this.showHistory = this.cardId <= 0 && entry.arg('showHistory') !== false;
  }

  openHistory = () => {
    nav.push('/health/sign/history', this.relationId > 0 ? { relationId: this.relationId } : {});
  };
}
