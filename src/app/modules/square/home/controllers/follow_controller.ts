import { autorun, makeAutoObservable, observable, reaction, when } from 'mobx';
import { handleError } from '@/app/core/handle_error';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { squareChannels } from '@/app/core/navigation/main_tabs';
import { services } from '@/app/core/services';
import type { Int64 } from '@/app/core/utils/json_value';
import { PagedList } from '@/app/core/utils/paged_list';
import { toast } from '@/app/core/widgets/toast';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { postTypes } from '@/app/data/models/post_types';
import { getImgtList } from '@/app/data/providers/imgt';
import { addCommunityWatchHistory } from '@/app/data/providers/mine';
import { TokenService } from '@/app/data/services/token_service';
import { PetManagerTab } from '@/app/modules/pet_manager/data/pet_manager_tab';
import { afterPaint, clock, wait } from '@/platform/clock';
import { isNative } from '@/platform/native';
import { reelPrefetchController } from '@/progressive_video_cache/reel_prefetch_controller';
import { squareTracker } from '../../behavior/square_behavior_tracker';
import { CachedFollowVideoController } from '../../video/controllers/cached_follow_video_controller';
import { SquareHomeController } from './square_home_controller';

const pageSize = 15;
/** The films that get a player, as distances from the current page, in the order in which they are prepared. */
const near = [0, 1, -1, 2, -2];
/** In milliseconds: after this time, the next film is prepared even if this one isn't ready. */
const longestPreparation = 2000;
/**
 * In milliseconds: if the film on the screen isn't ready after `quickStart`, the network is slow. The other films then
 * wait until this one has buffered enough, for `longestAlone` at most.
 */
const quickStart = 1000;
const longestAlone = 20_000;
/** More films are fetched when only this many are left. */
const reserve = 3;

/**
 * The film feed. It has pages without end in both directions, which show the loaded films over and over; page 0 is the
 * one it opened with. Only those near the screen have a player.
 */
export class FollowController implements Controller {
  readonly videos = new PagedList((page, size) => getImgtList(page, size, { type: postTypes.film }), {
    size: pageSize,
    idOf: ({ id }) => id,
    describe: () => '视频列表加载失败',
  });
  readonly players = observable.map<number, CachedFollowVideoController>([], { deep: false });
  page = 0;
  /** The page whose film the resident has stopped. */
  pausedPage?: number = undefined;
  /** True while the newest films load; the current one plays on. */
  isRefreshing = false;

  /** Ties a film to a page. All others are counted from it, so loading more never replaces the current film. */
  private anchor: { page: number; post?: ImgtItemModel } = { page: 0 };
  #arrangement = 0;
  /** True once the assistant has released the microphone and the loudspeaker. The resident may come from its tab. */
  private isQuiet = false;
  readonly #watched = new Set<Int64>();
  private readonly home;
  #stops: (() => void)[] = [];

  constructor(entry: Entry) {
    this.home = entry.find(SquareHomeController);
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onInit() {
    reelPrefetchController.prepare().catch(handleError);
    this.#stops = [
      // The list loads as soon as the square is in view, before this channel opens. The films are too large for that.
      reaction(
        () => this.home.isInView,
        (isInView) => isInView && this.videos.open(),
        { fireImmediately: true },
      ),
      reaction(() => [this.posts, this.isActive], this.warmWindow),
      // If none of the loaded films can be played, the next ones are fetched.
      reaction(
        () => this.posts.length === 0 && this.videos.items.length > 0 && !this.videos.isLoading,
        (isMissing) => isMissing && !this.videos.error && this.videos.loadMore(),
      ),
      reaction(() => this.isActive, this.awaitQuiet, { fireImmediately: true }),
      autorun(() => {
        for (const [page, player] of this.players) {
          const isWanted = this.isActive && this.isQuiet && page !== this.pausedPage;
          if (page === this.page && isWanted) player.play();
          else player.pause();
        }
      }),
      reaction(() => this.playing, this.reportWatchHistory),
      // The channel's name was tapped again.
      reaction(
        () => ({ channel: this.home.channel, version: this.home.version }),
        ({ channel }, before) =>
          channel === squareChannels.films && before.channel === channel && this.refreshVideos(),
      ),
    ];
  }

  onClose() {
    for (const stop of this.#stops) stop();
    this.#arrangement++;
    for (const player of this.players.values()) player.dispose();
    this.players.clear();
    reelPrefetchController.cancelAll();
  }

  /** Whether this channel is in view. Films only play then. */
  get isActive() {
    return this.home.isInView && this.home.channel === squareChannels.films;
  }

  private async awaitQuiet(isActive: boolean) {
    this.isQuiet = false;
    if (!isActive) return;
    // The assistant only notices that it is out of view after this tab has been painted.
    await new Promise<void>(afterPaint);
    await services.maybe(PetManagerTab)?.waitForAudioTransition();
    this.isQuiet = this.isActive;
  }

  /** The films that can be played. */
  get posts(): ImgtItemModel[] {
    return this.videos.items.filter(({ videoUrl }) => videoUrl);
  }

  videoOf(page: number): ImgtItemModel | undefined {
    return this.posts[this.realIndexOf(page)];
  }

  /** The player on this page; undefined while there is none, or while it still has another film. */
  controllerOf(page: number): CachedFollowVideoController | undefined {
    const player = this.players.get(page);
    return player?.url === this.videoOf(page)?.videoUrl ? player : undefined;
  }

  private realIndexOf(page: number) {
    const { length } = this.posts;
    const anchored = this.anchor.post ? this.posts.indexOf(this.anchor.post) : 0;
    const place = Math.max(0, anchored) + page - this.anchor.page;
    return length > 0 ? ((place % length) + length) % length : 0;
  }

  /** Called as soon as a swipe is decided, while the pages are still moving. */
  onPageChanged(page: number) {
    if (page === this.page) return;
    const post = this.videoOf(page);
    this.anchor = { page, post };
    this.page = page;
    this.pausedPage = undefined;
    this.ensurePlayer(page);
    if (post) afterPaint(() => squareTracker.recordBrowseContent(post.id, post.title));
    if (this.posts.length - this.realIndexOf(page) <= reserve) this.videos.loadMore();
  }

  /** Creates players for the films near the screen, one at a time, and disposes of all others. */
  async warmWindow() {
    const arrangement = ++this.#arrangement;
    const pages = near.map((distance) => this.page + distance);
    for (const page of this.players.keys())
      if (!pages.includes(page) || !this.controllerOf(page)) this.disposeAt(page);
    if (this.posts.length === 0 || !this.isActive) return;
    for (const page of pages) {
      if (!(await this.mayPrepare(page))) continue;
      if (arrangement !== this.#arrangement) return;
      this.ensurePlayer(page);
      await this.letLoad(page);
    }
    if (arrangement !== this.#arrangement || !this.isActive) return;
    const around = [-2, -1, 0, 1, 2].map((distance) => this.videoOf(this.page + distance)?.videoUrl ?? '');
    reelPrefetchController.onScrollUpdate(2, around);
  }

  /** Whether the film on this page can get a player now. All but the one on the screen first wait for a paint. */
  private async mayPrepare(page: number): Promise<boolean> {
    if (page !== this.page) await new Promise<void>(afterPaint);
    return page === this.page || canPrepare(this.videoOf(page)?.videoUrl ?? '');
  }

  /** Waits before the next film is prepared. It would delay the one on the screen if both loaded at the same time. */
  private async letLoad(page: number) {
    const player = this.players.get(page);
    const begun = clock.now();
    await when(() => player?.state !== 'preparing', { timeout: longestPreparation }).catch(() => undefined);
    if (page !== this.page || clock.now() - begun < quickStart) return;
    const isServed = () => !player || player.isFlowing || player.state === 'failed';
    await when(isServed, { timeout: longestAlone }).catch(() => undefined);
  }

  private ensurePlayer(page: number) {
    const post = this.videoOf(page);
    if (!post || this.controllerOf(page)) return;
    this.disposeAt(page);
    this.players.set(page, new CachedFollowVideoController(post.videoUrl, cached));
  }

  private disposeAt(page: number) {
    const player = this.players.get(page);
    this.players.delete(page);
    player?.dispose();
  }

  retry(page: number) {
    this.disposeAt(page);
    this.ensurePlayer(page);
  }

  togglePlay() {
    const player = this.controllerOf(this.page);
    if (player?.isBlocked) player.play();
    else this.pausedPage = this.pausedPage === this.page ? undefined : this.page;
  }

  /** Starts the feed afresh: the newest film takes the place of the one on the screen. */
  async refreshVideos() {
    if (this.isRefreshing) return;
    this.isRefreshing = true;
    await this.videos.refresh();
    this.endRefresh();
  }

  private endRefresh() {
    this.isRefreshing = false;
    if (this.videos.error) {
      // Without any film, the page itself shows the error.
      if (this.posts.length > 0) toast(this.videos.error);
      return;
    }
    this.anchor = { page: this.page };
    this.pausedPage = undefined;
    this.#watched.clear();
    this.warmWindow();
  }

  private get playing() {
    return this.controllerOf(this.page)?.isPlaying ? this.videoOf(this.page) : undefined;
  }

  private async reportWatchHistory(post?: ImgtItemModel) {
    const { userId } = TokenService;
    const element = this.controllerOf(this.page)?.element;
    if (!post?.id || !element || !userId || this.#watched.has(post.id)) return;
    this.#watched.add(post.id);
    // The next picture comes first.
    await wait(1000);
    try {
      await addCommunityWatchHistory({
        videoId: post.id,
        userId,
        title: post.title,
        authorId: post.publisherId,
        position: Math.trunc(element.currentTime),
        duration: Math.trunc(element.duration) || 0,
      });
    } catch {
      this.#watched.delete(post.id);
    }
  }
}

/** Whether a film can be prepared in advance. Phones can't play a file that is still growing, only a complete one. */
const canPrepare = async (url: string) => !isNative() || (await reelPrefetchController.isCached(url));

const cached = {
  async find(url: string) {
    if (await canPrepare(url)) return reelPrefetchController.getPlayablePath(url);
    // This film plays from the server, so all other downloads pause until it has buffered enough.
    reelPrefetchController.cancelAll();
    return url;
  },
  discard: (url: string) => reelPrefetchController.discard(url),
};
