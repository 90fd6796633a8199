import type { Int64 } from '@/app/core/utils/json_value';
import type { ContentKind } from '@/app/data/providers/like';
import { type Reaction, reactions } from '@/app/data/services/reactions';
import { type PostType, postTypes } from './post_types';
import type { UserInfoModel } from './user_info_model';

/** A post or listing, as `CardItem` shows it. */
export class CardModel {
  /** 0 for none. */
  id: Int64 = 0;
  type: PostType = postTypes.pictures;
  image = '';
  title = '';
  userInfo?: UserInfoModel;
  userName = '';
  userAvatar = '';

  /** Likes and favourites. Every card and page of the same content shares this object. */
  readonly reaction: Reaction;

  /** Undefined when unknown. */
  price?: number;
  /** The original price, shown struck through beside `price`. */
  salePrice?: number;
  /** Free shipping (包邮). */
  isShip = false;

  /** Listings need a `kind`, because a post can have the same id. */
  constructor({ kind, isLike, likeCount, favoriteCount, ...values }: Values) {
    Object.assign(this, values);
    this.reaction = reactions.of(kind ?? this.type, this.id);
    this.reaction.fill({ isLiked: isLike, likeCount, favoriteCount });
  }
}

type Values = Partial<Omit<CardModel, 'reaction'>> & {
  kind?: ContentKind;
  isLike?: boolean;
  likeCount?: number;
  favoriteCount?: number;
};
