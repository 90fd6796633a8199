import type { Entry } from '@/app/core/navigation/entry';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { maskPhoneNumber } from '@/app/core/utils/phone_number';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { askText } from '@/app/core/widgets/text_dialog';
import { toast } from '@/app/core/widgets/toast';
import { applicationStates, HelpManageApplyDetailModel } from '@/app/data/models/around_help';
import {
  cancelAroundHelp,
  findApplied,
  getAroundHelpApplyDetail,
  getAroundHelpBalanceList,
  getAroundHelpDetail,
  idIn,
  settleAroundHelp,
  signAroundHelp,
} from '@/app/data/providers/around_help';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { TokenService } from '@/app/data/services/token_service';
import { measureHere } from '../../measure_here';
import { AroundHelpRefreshService } from '../around_help_refresh_service';
import { changeHelp } from '../change_help';
import { StateResponses } from './state_responses';

/** The resident's application to help with a neighbour's request. */
export class HelpManageApplyController {
  private readonly id;
  /** 0 if the page that opened this one didn't know it. */
  private responseId;
  readonly detail = new Loaded(() => getAroundHelpDetail(this.id, AppLocationService.to.currentLocation));
  /** The resident's reward. The list may also have the rewards of other helpers. */
  readonly earned = new Loaded(async () => {
    // `displayName` is masked if it is a phone number.
    const mine = maskPhoneNumber(TokenService.to.userInfo?.nickName ?? '');
    return (
      (await getAroundHelpBalanceList(this.id)).find(
        ({ displayName, money }) => displayName === mine && money,
      )?.money ?? ''
    );
  });
  readonly applyDetail = new Loaded(() => this.read());
  readonly applied: StateResponses;

  constructor(private readonly entry: Entry) {
    this.id = idIn(entry.args, 'circumId', 'id', 'autoId');
    this.applied = new StateResponses(this.id);
    this.responseId = idIn(entry.args, 'responseId');
    // Opened here, as its `LoadedView` is only mounted once `applyDetail` has loaded.
    this.detail.open();
  }

  refresh = async () => {
    const { detail, applyDetail, earned, applied } = this;
    const others = [earned, applied.responses].filter(({ isOpened }) => isOpened);
    await Promise.all([detail, applyDetail, ...others].map((part) => part.refresh()));
  };

  /** Without the application's id, it looks in the resident's list. That may lack the id, too, but has the state. */
  private async read(): Promise<HelpManageApplyDetailModel> {
    const row = this.responseId ? undefined : await findApplied(this.id);
    if (row) this.responseId = row.responseId;
    if (this.responseId || !row) return getAroundHelpApplyDetail(this.id, this.responseId);
    const help = await getAroundHelpDetail(this.id, AppLocationService.to.currentLocation);
    return HelpManageApplyDetailModel.fromJson({ ...help, responseState: row.responseState });
  }

  private change(send: () => Promise<unknown>, state: number) {
    return changeHelp(send, async () => (await this.read()).responseState === state, this.refresh);
  }

  private async changed(said: string) {
    toast(said);
    await Promise.all([this.refresh(), AroundHelpRefreshService.refreshActiveLists()]);
  }

  cancelApply = once(async () => {
    if (!(await askConfirm({ title: '提示', message: '确定取消申请吗？', danger: true }))) return;
    await this.change(() => cancelAroundHelp(this.id), applicationStates.cancelled);
    await this.changed('取消成功');
  });

  signApply = once(async () => {
    const here = await measureHere();
    await this.change(() => signAroundHelp(this.id, here), applicationStates.signedIn);
    await this.changed('签到成功');
  });

  settleApply = once(async () => {
    const code = await askText({
      title: '结算',
      hint: '请输入发布人提供的结算码',
      maxLength: 20,
      save: (text) =>
        this.change(() => settleAroundHelp(this.id, this.responseId, text), applicationStates.settled),
    });
    if (!code) return;
    toast('结算成功');
    AroundHelpRefreshService.refreshActiveLists();
    this.entry.replace('/help/manage/apply-complete', { circumId: this.id, responseId: this.responseId });
  });
}
