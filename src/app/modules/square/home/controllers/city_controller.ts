import { makeAutoObservable, reaction } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { squareChannels } from '@/app/core/navigation/main_tabs';
import { PagedList } from '@/app/core/utils/paged_list';
import { postTypes } from '@/app/data/models/post_types';
import { getImgtList } from '@/app/data/providers/imgt';
import { SquareHomeController } from './square_home_controller';

export const cityPosts = () =>
  new PagedList((page, size) => getImgtList(page, size, { type: postTypes.pictures }), {
    size: 15,
    end: 'total',
    idOf: ({ id }) => id,
  });

/** The 图文 channel: the neighbours' posts of pictures and text. */
export class CityController implements Controller {
  readonly posts = cityPosts();
  private readonly home;
  #stop = () => {};

  constructor(entry: Entry) {
    this.home = entry.find(SquareHomeController);
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onInit() {
    this.#stop = reaction(
      () => this.home.version,
      () => this.home.channel === squareChannels.posts && this.posts.isLoaded && this.posts.refresh(),
    );
  }

  onClose() {
    this.#stop();
  }
}
