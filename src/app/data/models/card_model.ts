import type { Int64 } from '@/app/core/utils/json_value';
import type { ContentKind } from '@/app/data/providers/like';
import { type Reaction, reactions } from '@/app/data/services/reactions';
import type { UserInfoModel } from './user_info_model';

/** What posts, listings and group-buy goods are turned into to stand side by side as cards. */
export class CardModel {
  /** 0 for none. */
  id: Int64 = 0;
  /** 1 opens as an image-text post, 2 as a video. */
  type: 1 | 2 = 1;
  image = '';
  title = '';
  userInfo?: UserInfoModel;
  userName = '';
  userAvatar = '';

  /** Shared with all that shows the same content. */
  readonly reaction: Reaction;

  /** Undefined while nobody knows it. */
  price?: number;
  /** Shown struck through beside the price. */
  salePrice?: number;
  /** The seller sends it. */
  isShip = false;

  /** `kind` tells listings from posts, which are numbered apart. */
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
