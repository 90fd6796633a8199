import { makeObservable, observable } from 'mobx';
import type { Int64 } from '@/app/core/utils/json_value';
import type { UserInfoModel } from './user_info_model';

/** What posts, listings and group-buy goods are turned into to stand side by side as cards. */
export class CardModel {
  /** 0 for none. */
  id: Int64 = 0;
  /** 1 opens as an image-text post, 2 as a video. */
  type = 1;
  image = '';
  title = '';
  userInfo?: UserInfoModel;
  userName = '';
  userAvatar = '';

  isLike = false;
  likeCount = 0;
  favoriteCount = 0;
  viewCount = 0;
  saleCount?: number;

  price = 0;
  /** Shown struck through beside the price. */
  salePrice?: number;
  priceUnit = '';
  priceUnitCount = 0;
  /** The seller sends it. */
  isShip = false;

  constructor(values: Partial<CardModel>) {
    Object.assign(this, values);
    // A like changes the card in place.
    makeObservable(this, { isLike: observable, likeCount: observable });
  }
}
