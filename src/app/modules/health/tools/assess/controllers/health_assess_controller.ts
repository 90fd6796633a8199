import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { type Int64, JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { getHealthAssessDetail, getHealthAssessInfo } from '@/app/data/providers/health_records';

/** An expert's assessment of a family member's health. */
export class HealthAssessController {
  readonly assessment = new Loaded(async () => {
    if (this.assessId <= 0) return getHealthAssessInfo(this.relationId);
    return this.entry.args?.assess ?? getHealthAssessDetail(this.assessId);
  });
  readonly showHistory: boolean;
  private readonly relationId: Int64;
  private readonly assessId: Int64;

  constructor(private readonly entry: Entry<'/health/assess'>) {
    this.relationId = JsonValue.intValue(entry.arg('relationId'));
    this.assessId = JsonValue.intValue(entry.arg('assessId') ?? entry.arg('id'));
    this.showHistory = this.assessId <= 0 && entry.arg('showHistory') !== false;
  }

  openHistory = () => {
    nav.push('/health/assess/history', this.relationId > 0 ? { relationId: this.relationId } : {});
  };
}
