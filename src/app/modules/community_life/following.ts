import { makeAutoObservable } from 'mobx';
import { ensureDone } from '@/app/core/utils/ensure_done';
import type { Int64 } from '@/app/core/utils/json_value';
import { once } from '@/app/core/utils/once';
import { toast } from '@/app/core/widgets/toast';
import { type Followed, follow, isFollowing } from '@/app/data/providers/charity';
import { ensureSignedIn } from './ensure_signed_in';
import { openActivities } from './open_lists';

/** Whether the resident follows an activity or an organisation. */
export class Following {
  isOn = false;

  constructor(
    private readonly id: Int64,
    private readonly type: Followed,
  ) {
    makeAutoObservable<this, 'id' | 'type'>(this, { id: false, type: false }, { autoBind: true });
  }

  set(isOn: boolean) {
    this.isOn = isOn;
  }

  /** Without an answer it stays as it is: the page is there for more. */
  async ask() {
    const isOn = await isFollowing(this.id, this.type).catch(() => this.isOn);
    this.set(isOn);
  }

  toggle = once(async () => {
    if (!ensureSignedIn()) return;
    const isOn = !this.isOn;
    await ensureDone(
      () => follow(this.id, this.type, isOn),
      async () => (await isFollowing(this.id, this.type)) === isOn,
    );
    this.set(isOn);
    if (this.type === 2) openActivities.refresh();
    toast(isOn ? '关注成功' : '取消关注成功');
  });
}
