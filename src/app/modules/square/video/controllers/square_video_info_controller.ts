import { autorun, makeAutoObservable, observableRef } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { noticeText } from '@/app/core/utils/failure';
import { type Int64, isMap, JsonValue } from '@/app/core/utils/json_value';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { getImgtDetail } from '@/app/data/providers/imgt';
import { isInForeground, onForegroundChange } from '@/platform/app_lifecycle';
import { onHeadsetOff } from '@/platform/headset';
import { isOtherSoundOn } from '@/platform/other_sound';
import { CachedFollowVideoController } from './cached_follow_video_controller';

/** One film on a page of its own. */
export class SquareVideoInfoController implements Controller {
  post?: ImgtItemModel = undefined;
  player?: CachedFollowVideoController = undefined;
  error = '';
  isPaused = false;
  private isInForeground = isInForeground();
  private readonly id: Int64;
  #stops: (() => void)[] = [];

  constructor(private readonly entry: Entry<'/square/video/info'>) {
    const { args } = entry;
    if (isPost(args)) this.post = args;
    this.id = JsonValue.intValue(isMap(args) ? args.id : args);
    makeAutoObservable(this, { post: observableRef, player: observableRef }, { autoBind: true });
  }

  onInit() {
    this.#stops = [
      onForegroundChange(this.noteForeground),
      onHeadsetOff(() => this.player?.element.pause()),
      autorun(() => (this.isPlayWanted ? this.player?.play() : this.player?.pause())),
    ];
    this.loadDetail();
  }

  onClose() {
    for (const stop of this.#stops) stop();
    this.player?.dispose();
  }

  private async noteForeground(isHere: boolean) {
    // The resident has put on music meanwhile, which the film would end.
    if (isHere && (await isOtherSoundOn())) this.isPaused = true;
    this.isInForeground = isInForeground();
  }

  private get isPlayWanted() {
    return !this.isPaused && this.isInForeground && nav.page?.id === this.entry.id;
  }

  /** Plays the film at once if the opener has passed it, then fetches the server's record. */
  async loadDetail() {
    this.error = '';
    if (this.post) this.show(this.post);
    if (this.id <= 0) {
      if (!this.post) this.error = '视频不存在';
      return;
    }
    try {
      const post = await getImgtDetail(this.id);
      if (this.entry.isOpen) this.show(post);
    } catch (error) {
      if (!this.post) this.error = noticeText(error) || '视频详情加载失败';
    }
  }

  private show(post: ImgtItemModel) {
    this.post = post;
    this.error = post.videoUrl ? '' : '视频地址为空';
    if (!post.videoUrl || this.player?.url === post.videoUrl) return;
    this.player?.dispose();
    this.player = new CachedFollowVideoController(post.videoUrl);
  }

  retry() {
    this.player?.dispose();
    this.player = undefined;
    return this.loadDetail();
  }

  togglePlay() {
    if (this.player?.isBlocked) this.player.start();
    else this.isPaused = !this.isPaused;
  }
}

const isPost = (args: unknown): args is ImgtItemModel => isMap(args) && 'mediaUrl' in args;
