import { asMap, isMap, type Json, textOf } from '@/app/core/utils/json_value';
import { countRule, intRule, type Model, model, readJson, textRule } from '@/app/core/utils/readers';
import { contentKind } from '@/app/data/providers/like';
import { type Reaction, reactions } from '@/app/data/services/reactions';
import { CardModel } from './card_model';
import { postTypes, textParts } from './post_types';
import { Author, type UserInfoModel } from './user_info_model';

const text = textRule();
const count = countRule();

const record = model(
  {
    id: intRule()('id'),
    userId: intRule()('userId'),
    title: text('title'),
    /** 1 image-text post, 2 video. */
    type: count('type'),
    /** The parts of the text as JSON; of older posts the text itself. */
    description: text('description'),
    /** The addresses of the pictures, or of the video, joined by commas. */
    mediaUrl: text('mediaUrl'),
    coverUrl: text('coverUrl'),
    categoryName: text('categoryName', 'category'),
    createdAt: text('createdAt'),
    createTime: text('createTime'),
    /** For display, as "3小时前". */
    time: text('time'),
    viewCount: count('viewCount'),
    poiName: text('poiName'),
    province: text('province'),
    publisherUser: (json: Json) =>
      isMap(json.publisherUser) ? Author.fromJson(json.publisherUser) : undefined,
  },
  {
    get imagesList(): string[] {
      return this.mediaUrl
        .split(',')
        .map((url) => url.trim())
        .filter(Boolean);
    },
    get videoUrl(): string {
      return this.imagesList[0] ?? '';
    },
    get descriptionText(): string {
      return plainText(this.description);
    },
    /** The neighbours named at the end of the text. */
    get mentioned(): UserInfoModel[] {
      return (partsOf(this.description) ?? []).flatMap(({ type, userInfoModel }) =>
        type === textParts.mention && isMap(userInfoModel) ? Author.fromJson(userInfoModel) : [],
      );
    },
    get displayText(): string {
      return this.descriptionText.trim() || this.title.trim();
    },
    get publisherId() {
      return this.publisherUser?.userId || this.userId;
    },
    get reaction(): Reaction {
      return reactions.of(this.type === postTypes.film ? contentKind.video : contentKind.imageText, this.id);
    },
  },
);

/** What residents post in the square: pictures with a text, or a video. */
export const ImgtItemModel = {
  ...record,
  fromJson(json: unknown) {
    const post = record.fromJson(json);
    const read = (key: string) => {
      const value = asMap(json)[key];
      return value === undefined || value === null ? undefined : count(key)({ [key]: value });
    };
    const flag = (key: string) => {
      const value = read(key);
      return value === undefined ? undefined : value === 1;
    };
    post.reaction.fill({
      isLiked: flag('like'),
      isFavorite: flag('favorites'),
      likeCount: read('likeCount'),
      favoriteCount: read('favoriteCount'),
      commentCount: read('commentCount'),
    });
    return post;
  },
  itemToCardModel(post: ImgtItemModel) {
    const isFilm = post.type === postTypes.film;
    return new CardModel({
      id: post.id,
      type: isFilm ? postTypes.film : postTypes.pictures,
      // A video's first address is the video itself, not a picture.
      image: (isFilm ? '' : post.imagesList[0]) || post.coverUrl,
      title: post.title,
      userInfo: post.publisherUser,
      userName: post.publisherUser?.nickName,
      userAvatar: post.publisherUser?.avatar,
    });
  },
};
export type ImgtItemModel = Model<typeof record>;

function partsOf(description: string): Json[] | undefined {
  const parts = description.startsWith('[') ? readJson(description) : undefined;
  const isRich =
    Array.isArray(parts) && parts.every((part) => isMap(part) && Number.isInteger(part.type ?? 0));
  return isRich ? parts : undefined;
}

/** The text without the neighbours mentioned at its end. */
const plainText = (description: string): string =>
  partsOf(description)
    ?.map(({ type, text }) => (type === textParts.mention ? '' : textOf(text)))
    .join('') ?? description;
