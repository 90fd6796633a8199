import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { type Int64, isMap, JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { activityStates } from '@/app/data/models/activity_model';
import { getCommunityActivityDetail } from '@/app/data/providers/community_notice';

export class SquareCommunityActController implements Controller {
  private readonly id: Int64;
  readonly detail: Loaded<Awaited<ReturnType<typeof getCommunityActivityDetail>>>;

  constructor(private readonly entry: Entry<'/square/community/act'>) {
    const { args } = entry;
    this.id = JsonValue.intValue(isMap(args) ? (args.id ?? args.orgActivityId) : args);
    this.detail = new Loaded(() => getCommunityActivityDetail(this.id));
  }

  onReady() {
    if (this.id <= 0) this.entry.close();
  }

  get canSignup() {
    return this.detail.value?.activityState === activityStates.recruiting;
  }

  toSignup = async () => {
    const { value } = this.detail;
    if (value && (await nav.push('/square/community/act-signup', value))) this.entry.close();
  };
}
