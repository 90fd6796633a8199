import { makeAutoObservable } from 'mobx';
import { ensureDone } from '@/app/core/utils/ensure_done';
import type { Int64 } from '@/app/core/utils/json_value';
import { once } from '@/app/core/utils/once';
import { toast } from '@/app/core/widgets/toast';
import {
  type Followed,
  getCommunityFocusStatus,
  toggleCommunityFocus,
} from '@/app/data/providers/community_life';
import { ensureSignedIn } from './ensure_signed_in';
import { activityLists } from './open_lists';

/** Whether the resident follows an activity or an organisation. */
export class Following {
  isFollowed = false;
  #changes = 0;

  constructor(
    private readonly id: Int64,
    private readonly kind: Followed,
  ) {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  set(isOn: boolean) {
    this.isFollowed = isOn;
  }

  /** Fetches the state. A failed request changes nothing, as the rest of the page works without it. */
  async load() {
    const changes = this.#changes;
    const isOn = await getCommunityFocusStatus(this.id, this.kind).catch(() => undefined);
    // The resident may have changed it since.
    if (isOn !== undefined && changes === this.#changes) this.set(isOn);
  }

  toggleFollow = once(async () => {
    if (!ensureSignedIn()) return;
    const isOn = !this.isFollowed;
    await ensureDone(
      () => toggleCommunityFocus(this.id, this.kind, isOn),
      async () => (await getCommunityFocusStatus(this.id, this.kind)) === isOn,
    );
    this.#changes++;
    this.set(isOn);
    if (this.kind === 'activity') activityLists.refreshActiveLists();
    toast(isOn ? '关注成功' : '取消关注成功');
  });
}
