import { makeAutoObservable, observable, when } from 'mobx';
import { handleError } from '@/app/core/handle_error';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { afterPaint, clock } from '@/platform/clock';
import { isNative } from '@/platform/native';
import { reelPrefetchController } from '@/progressive_video_cache/reel_prefetch_controller';
import { CachedFollowVideoController } from '../../video/controllers/cached_follow_video_controller';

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

/** What the players need to know about their feed. */
interface Feed {
  /** The page on the screen. */
  readonly page: number;
  /** Whether the feed is in view. */
  readonly isActive: boolean;
  /** The film on a page; undefined while the feed has none. */
  videoOf(page: number): ImgtItemModel | undefined;
}

/** The players of a feed's films. Only films near the screen have one, and the one on the screen loads first. */
export class FilmPlayers {
  private readonly players = observable.map<number, CachedFollowVideoController>([], { deep: false });
  #arrangement = 0;
  /** For the next films, see `unblock`. */
  #elements: HTMLVideoElement[] = [];

  constructor(private readonly feed: Feed) {
    makeAutoObservable<this, 'feed'>(this, { feed: false }, { autoBind: true });
  }

  open() {
    reelPrefetchController.prepare().catch(handleError);
  }

  close() {
    this.#arrangement++;
    for (const player of this.players.values()) player.dispose();
    this.players.clear();
    reelPrefetchController.cancelAll();
  }

  /** The player on this page; undefined while there is none, or while it still has another film. */
  at(page: number): CachedFollowVideoController | undefined {
    const player = this.players.get(page);
    return player?.url === this.feed.videoOf(page)?.videoUrl ? player : undefined;
  }

  /** Pauses all films but the one on the screen, which plays if `isWanted`. */
  play(isWanted: boolean) {
    for (const [page, player] of this.players) {
      if (page === this.feed.page && isWanted) player.play();
      else player.pause();
    }
  }

  /** Creates players for the films near the screen, one at a time, and disposes of all others. */
  async arrange() {
    const { feed } = this;
    const arrangement = ++this.#arrangement;
    const pages = near.map((distance) => feed.page + distance);
    for (const page of this.players.keys()) if (!pages.includes(page) || !this.at(page)) this.disposeAt(page);
    if (!feed.isActive) reelPrefetchController.cancelAll();
    if (!feed.videoOf(feed.page) || !feed.isActive) return;
    for (const page of pages) {
      if (!(await this.mayPrepare(page))) continue;
      if (arrangement !== this.#arrangement) return;
      this.ensure(page);
      await this.letLoad(page);
    }
    if (arrangement !== this.#arrangement || !feed.isActive) return;
    const addressOf = (distance: number) => feed.videoOf(feed.page + distance)?.videoUrl ?? '';
    // On phones, the next film only has a player once it has been downloaded. Until then, the previous ones wait: the
    // resident has just seen them, and their players still have what came from the server.
    const previous = this.players.has(feed.page + 1) ? [-2, -1] : [];
    reelPrefetchController.onScrollUpdate(previous.length, [...previous, 0, 1, 2].map(addressOf));
  }

  /** Whether the film on this page can get a player now. All but the one on the screen first wait for a paint. */
  private async mayPrepare(page: number): Promise<boolean> {
    if (page !== this.feed.page) await new Promise<void>(afterPaint);
    return page === this.feed.page || canPrepare(this.feed.videoOf(page)?.videoUrl ?? '');
  }

  /** Waits before the next film is prepared. It would delay the one on the screen if both loaded at the same time. */
  private async letLoad(page: number) {
    const player = this.players.get(page);
    const begun = clock.now();
    await when(() => player?.state !== 'preparing', { timeout: longestPreparation }).catch(() => undefined);
    if (page !== this.feed.page || clock.now() - begun < quickStart) return;
    const isServed = () => !player || player.isFlowing || player.state === 'failed';
    await when(isServed, { timeout: longestAlone }).catch(() => undefined);
  }

  /** Creates the player on this page at once, unless there is one. */
  ensure(page: number) {
    const post = this.feed.videoOf(page);
    if (!post || this.at(page)) return;
    this.disposeAt(page);
    this.players.set(page, new CachedFollowVideoController(post.videoUrl, cached, this.#elements.pop()));
  }

  /**
   * Starts a blocked film at a tap. In low-power mode, iPhones play no film without a tap unless its element was loaded at
   * an earlier one. So this also loads elements for the next films.
   */
  unblock(player: CachedFollowVideoController) {
    player.start();
    while (this.#elements.length < 10) {
      const element = document.createElement('video');
      element.load();
      this.#elements.push(element);
    }
  }

  retry(page: number) {
    this.disposeAt(page);
    this.ensure(page);
  }

  private disposeAt(page: number) {
    const player = this.players.get(page);
    this.players.delete(page);
    player?.dispose();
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
