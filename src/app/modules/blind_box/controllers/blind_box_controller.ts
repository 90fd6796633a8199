import { makeAutoObservable, observableRef } from 'mobx';
import type { Controller } from '@/app/core/navigation/entry';
import { Countdown, clockText } from '@/app/core/utils/countdown';
import { failureText } from '@/app/core/utils/failure';
import { asMap, type Json } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { PagedList } from '@/app/core/utils/paged_list';
import { emptySnapshot, isPoolEvent, mergeSnapshot } from '@/app/data/models/blind_box_models';
import { getHistory, getInvitations, getMyKeys, watchPool } from '@/app/data/providers/blind_box';
import { printDebug } from '@/app/data/services/logger_service';
import { isInForeground, onForegroundChange } from '@/platform/app_lifecycle';
import { clock } from '@/platform/clock';

const accepting = 60_000;
const pause = 5000;

/** Follows the prize pools live, while the page is open and the app is in the foreground. */
export class BlindBoxController implements Controller {
  snapshot = emptySnapshot;
  hasPoolData = false;
  connecting = true;
  connectionError = '';
  /** Runs by the phone's clock between two events from the server. */
  readonly poolCountdown = new Countdown();
  readonly keysCountdown = new Countdown();

  readonly keys = new Loaded(async () => {
    const keys = await getMyKeys();
    if (!this.isClosed) this.keysCountdown.start(keys.countdownSeconds ?? 0);
    return keys;
  });
  readonly keyIssues = new Loaded(getHistory);
  readonly invitations = new PagedList(getInvitations, {
    size: 20,
    end: 'total',
    describe: () => '邀请记录加载失败，点击重试',
  });

  private isClosed = false;
  #link?: AbortController = undefined;
  #stopFollowing = () => {};
  #stopWaiting = () => {};

  constructor() {
    makeAutoObservable(this, { snapshot: observableRef }, { autoBind: true });
  }

  onInit() {
    this.#stopFollowing = onForegroundChange((foreground) =>
      foreground ? this.connect() : this.disconnect(),
    );
    this.connect();
  }

  onClose() {
    this.isClosed = true;
    this.#stopFollowing();
    this.disconnect();
    this.poolCountdown.stop();
    this.keysCountdown.stop();
  }

  get countdownLabel() {
    const { status, remainingSeconds } = this.snapshot.poolA;
    if (!this.hasPoolData) return '开奖倒计时：--:--:--';
    if (status === 'DRAFT') return '本期待开始';
    if (remainingSeconds === undefined) return '等待开奖时间';
    return `开奖倒计时：${clockText(this.poolCountdown.left)}`;
  }

  refreshKeys() {
    return Promise.all([this.keys.refresh(), this.keyIssues.refresh(), this.invitations.refresh()]);
  }

  /** Opens a new connection in place of the current one. The 重试 button calls it ahead of the automatic retry. */
  connect() {
    this.disconnect();
    if (!isInForeground()) return;
    const link = new AbortController();
    this.#link = link;
    this.connecting = true;
    this.connectionError = '';
    this.#stopWaiting = clock.after(accepting, () => this.lost(link, 'no answer'));
    this.follow(link).then(
      () => this.lost(link, 'ended by the server'),
      (error) => this.lost(link, failureText(error)),
    );
  }

  private async follow(link: AbortController) {
    const accepted = () => {
      if (link.signal.aborted) return;
      this.#stopWaiting();
      this.connecting = false;
    };
    for await (const event of watchPool(link.signal, accepted)) {
      if (link.signal.aborted) return;
      if (isPoolEvent(event)) this.handleEvent(event);
    }
  }

  private handleEvent(event: Json) {
    const before = this.snapshot;
    this.snapshot = mergeSnapshot(before, event);
    this.hasPoolData = true;
    const { poolNo, poolA } = this.snapshot;
    const isTold = 'remainingSeconds' in asMap(event.poolA);
    if (isTold || poolNo !== before.poolNo || poolA.status !== before.poolA.status)
      this.poolCountdown.start(poolA.remainingSeconds ?? 0);
  }

  /** Retries after a pause. Until then the page keeps showing the last data, and the countdown goes on. */
  private lost(link: AbortController, reason: string) {
    if (link.signal.aborted) return;
    printDebug(`prize pool: ${reason}`);
    this.disconnect();
    this.connecting = false;
    this.connectionError = this.hasPoolData
      ? '实时连接已断开，正在重连（当前为上次数据）'
      : '暂时无法连接奖池，正在重连';
    this.#stopWaiting = clock.after(pause, this.connect);
  }

  private disconnect() {
    this.#stopWaiting();
    this.#link?.abort();
  }
}
