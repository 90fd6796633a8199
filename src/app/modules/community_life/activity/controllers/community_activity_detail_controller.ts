import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { comingSoon } from '@/app/core/utils/coming_soon';
import { Failure } from '@/app/core/utils/failure';
import { type Int64, isMap } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { toast } from '@/app/core/widgets/toast';
import type { CharityActivityModel } from '@/app/data/models/community_activity';
import { idIn } from '@/app/data/providers/around_help';
import {
  getCharityActivity,
  getSignInStatus,
  signInStages,
  signUpCommunityActivity,
  signUpStatuses,
} from '@/app/data/providers/community_life';
import { clock } from '@/platform/clock';
import { ensureSignedIn } from '../../ensure_signed_in';
import { Following } from '../../following';
import { activityLists } from '../../open_lists';

export class CommunityActivityDetailController implements Controller {
  private readonly id: Int64;
  readonly following: Following;
  readonly activity: Loaded<CharityActivityModel> = new Loaded(async () => {
    if (this.id <= 0) throw new Failure('活动信息异常');
    const activity = await getCharityActivity(this.id);
    // Only at first: later, the resident may have changed it since the request.
    if (activity.isFollowed && !this.activity.value) this.following.set(true);
    this.following.load();
    return activity;
  });

  constructor(private readonly entry: Entry) {
    const { args } = entry;
    this.id = isMap(args) ? idIn(args, 'id', 'orgActivityId') : idIn({ id: args }, 'id');
    this.following = new Following(this.id, 'activity');
  }

  onInit() {
    // It may have begun meanwhile.
    onReturn(this.entry, this.activity.refresh);
  }

  /** Signs up for the activity. If the resident did so before, it opens the page of their current stage. */
  signUpOfflineActivity = once(async () => {
    if (!ensureSignedIn()) return;
    const { recruitingStart } = this.activity.value?.about ?? {};
    if (recruitingStart && clock.now() <= recruitingStart.getTime()) return toast('报名时间未开始');
    const { status, message } = await signUpCommunityActivity(this.id).catch((error) => {
      this.renewSilently();
      throw error;
    });
    const isNew = status === signUpStatuses.done;
    // Also after a refusal: the activity may be full or over by now.
    this.activity.refresh();
    activityLists.refreshActiveLists();
    if (!isNew && status !== signUpStatuses.known) return toast(message);
    if (isNew) toast('报名成功');
    if (!isNew) return this.openStage();
    if (this.entry.isOpen) this.openSignIn('');
  });

  /** Loads the activity again. Shows no message if that fails: without a connection, there has just been one. */
  private renewSilently() {
    const { value } = this.activity;
    getCharityActivity(this.id).then(
      (activity) => {
        // A later request may have been answered first.
        if (this.activity.value === value) this.activity.value = activity;
      },
      () => {},
    );
  }

  private openSignIn(type: 'GY' | '') {
    nav.push('/square/community/communityActivityClickSignInButton', { activityId: String(this.id), type });
  }

  /** Opens the page for how far the resident is with the activity. */
  private async openStage() {
    const { stage, signInTime, result } = await getSignInStatus(this.id);
    // The resident may have left the page meanwhile.
    if (!this.entry.isOpen) return;
    const { value: activity } = this.activity;
    if (stage === signInStages.expected) this.openSignIn('GY');
    if (stage === signInStages.signedIn)
      nav.push('/square/community/communityActivitySigningInStatus', {
        activityId: String(this.id),
        type: 'GY',
        signInTime,
      });
    if (stage === signInStages.signedOut)
      nav.push('/square/community/signedOutSuccessfully', { result, activity });
  }

  contactManager = () => {
    const { isAdmitted, groupId } = this.activity.value ?? {};
    if (!isAdmitted) return toast('报名通过后方可联系管理');
    toast(groupId ? comingSoon : '暂无群聊信息');
  };
}
