import { autorun, makeAutoObservable, reaction } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { squareChannels } from '@/app/core/navigation/main_tabs';
import { services } from '@/app/core/services';
import type { Int64 } from '@/app/core/utils/json_value';
import { onNewDay } from '@/app/core/utils/new_day';
import { PagedList } from '@/app/core/utils/paged_list';
import { toast } from '@/app/core/widgets/toast';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { postTypes } from '@/app/data/models/post_types';
import { getImgtList } from '@/app/data/providers/imgt';
import { addCommunityWatchHistory } from '@/app/data/providers/mine';
import { TokenService } from '@/app/data/services/token_service';
import { PetManagerTab } from '@/app/modules/pet_manager/data/pet_manager_tab';
import { isInForeground } from '@/platform/app_lifecycle';
import { afterPaint, wait } from '@/platform/clock';
import { onHeadsetOff } from '@/platform/headset';
import { isOtherSoundOn } from '@/platform/other_sound';
import { squareTracker } from '../../behavior/square_behavior_tracker';
import { FilmPlayers } from './film_players';
import { SquareHomeController } from './square_home_controller';

const pageSize = 15;
/** More films are fetched when only this many are left. */
const reserve = 3;

/**
 * The film feed. It has pages without end in both directions, which show the loaded films over and over; page 0 is the
 * one it opened with.
 */
export class FollowController implements Controller {
  readonly videos = new PagedList((page, size) => getImgtList(page, size, { type: postTypes.film }), {
    size: pageSize,
    idOf: ({ id }) => id,
    describe: () => '视频列表加载失败',
  });
  readonly players = new FilmPlayers(this);
  page = 0;
  /** The page whose film the resident has stopped. */
  pausedPage?: number = undefined;
  /** True while the newest films load; the current one plays on. */
  isRefreshing = false;

  /** Ties a film to a page. All others are counted from it, so loading more never replaces the current film. */
  private anchor: { page: number; post?: ImgtItemModel } = { page: 0 };
  /** True once the assistant has released the microphone and the loudspeaker. The resident may come from its tab. */
  private isQuiet = false;
  /** The resident has left the app while a film was on the screen. */
  #wasLeft = false;
  readonly #watched = new Set<Int64>();
  private readonly home;
  #stops: (() => void)[] = [];

  constructor(entry: Entry) {
    this.home = entry.find(SquareHomeController);
    makeAutoObservable(this, {}, { autoBind: true });
    // The app can stay open for days. `refreshVideos` would also start a film that the resident has stopped.
    onNewDay(entry, () => this.videos.isLoaded && this.videos.refresh());
  }

  onInit() {
    this.players.open();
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
      onHeadsetOff(() => this.players.at(this.page)?.element.pause()),
      autorun(() => this.players.play(this.isActive && this.isQuiet && this.page !== this.pausedPage)),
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
    this.players.close();
  }

  /** Whether this channel is in view. Films only play then. */
  get isActive() {
    return this.home.isInView && this.home.channel === squareChannels.films;
  }

  private async awaitQuiet(isActive: boolean) {
    this.isQuiet = false;
    if (!isActive) {
      this.#wasLeft = !isInForeground();
      return;
    }
    const { page } = this;
    // The resident has put on music meanwhile, which the film would end.
    if (this.#wasLeft && (await isOtherSoundOn())) this.pausedPage = page;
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
    this.players.ensure(page);
    if (post) afterPaint(() => squareTracker.recordBrowseContent(post.id, post.title));
    if (this.posts.length - this.realIndexOf(page) <= reserve) this.videos.loadMore();
  }

  /** Prepares the films near the screen. While pages move, this would make them stutter. */
  warmWindow() {
    return this.players.arrange();
  }

  togglePlay() {
    const player = this.players.at(this.page);
    if (player?.isBlocked) this.players.unblock(player);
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
    return this.players.at(this.page)?.isPlaying ? this.videoOf(this.page) : undefined;
  }

  private async reportWatchHistory(post?: ImgtItemModel) {
    const { userId } = TokenService;
    const element = this.players.at(this.page)?.element;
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
