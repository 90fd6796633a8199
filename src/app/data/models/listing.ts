import { decimalText } from '@/app/core/utils/common';
import { isMap, type Json, parseBool } from '@/app/core/utils/json_value';
import { countRule, intRule, type Model, model, realRule, textRule } from '@/app/core/utils/readers';
import { contentKind } from '@/app/data/providers/like';
import { type Reaction, reactions } from '@/app/data/services/reactions';
import { CardModel } from './card_model';
import { type ListingKind, listingId, listingNames } from './my_listing';
import { perUnitText, unitsCovered } from './order/my_order';
import { picturesRule } from './picture_address';
import { Author, type UserInfoModel } from './user_info_model';

const text = textRule();
const count = countRule();
const id = intRule({ pick: 'nonZero' });
/** Undefined when missing or not a number: as 0, the listing would be sold for nothing. */
const price = realRule({ fallback: undefined });
const number = realRule();

export interface Fact {
  label: string;
  value: string;
}

export const reactionKinds = {
  secondHand: contentKind.usedItem,
  house: contentKind.house,
  job: contentKind.oddJob,
} as const;

/** Free (包邮) when the seller has chosen nothing. */
const shipping = textRule({ fallback: '包邮' })('shippingMethods');

const unknown = '--';

/** The facts on a listing's page, by kind. */
const facts: Record<ListingKind, (json: Json) => [label: string, value: string][]> = {
  secondHand: (json) => [
    ['品牌', text('brand')(json)],
    ['分类', text('categoryName')(json)],
    ['成色', text('conditionDescription')(json)],
    ['发货方式', shipping(json)],
    ['自提', count('supportPickup')(json) === 1 ? '支持' : '不支持'],
  ],
  house: (json) => {
    const area = number('area')(json);
    return [
      ['小区', [text('city')(json), text('poiName')(json)].filter(Boolean).join('/')],
      ['楼层', `${count('floor')(json)}/共${count('totalFloors')(json)}层`],
      ['价格', area > 0 ? `${Math.trunc(number('price')(json) / area)}元/平方米` : unknown],
      ['电梯', text('elevator')(json)],
      ['面积', area > 0 ? `${decimalText(area)}平方米` : unknown],
      ['装修', text('category')(json)],
      ['户型', text('roomLayout')(json)],
      ['用途', text('rentType')(json)],
      ['朝向', text('orientation')(json)],
    ];
  },
  job: (json) => [
    ['服务类型', text('jobType')(json)],
    ['专业经验', text('experience')(json)],
    ['服务时长', '1天内'],
    [
      '计价方式',
      `${decimalText(number('priceAmount')(json))}元/${decimalText(unitsCovered(json))}${text('priceUnit')(json)}`,
    ],
  ],
};

const recordOf = (kind: ListingKind) => {
  const { owner, price: priceKey, shelf, on, off } = listingNames[kind];
  return model(
    {
      kind: () => kind,
      id: listingId(kind),
      ownerId: id(owner, 'userId', 'ownerId'),
      owner: ({ sellerUser, ownerUser, publisherUser, userInfo }) => {
        const user = sellerUser ?? ownerUser ?? publisherUser ?? userInfo;
        return isMap(user) ? Author.fromJson(user) : undefined;
      },
      /** Of jobs: whom to ask for. */
      contactName: text('contactName'),
      title: text('title'),
      description: text('description'),
      pictures: picturesRule('images'),
      /** In yuan. */
      price: price(priceKey),
      originalPrice: number('originalPrice'),
      /** Still on offer: neither sold nor withdrawn. */
      isOn: (json) => countRule({ fallback: on })(shelf)(json) !== off,
      viewCount: count('viewCount'),
      /** Of jobs, in percent. */
      rating: (json) => number('ratingScore')({ ratingScore: json.ratingScore ?? 100 }),
      /** The unit of a job's price: "小时" or "2小时". */
      unit: perUnitText,
      /** The shipping method, with its fee if there is one: "顺丰:15". */
      shipping,
      isSent: ({ tradeMode }) => Number(tradeMode) === 1,
      propertyList: (json): Fact[] =>
        facts[kind](json).map(([label, value]) => ({ label, value: value || unknown })),
    },
    {
      get reaction(): Reaction {
        return reactions.of(reactionKinds[kind], this.id);
      },
      /** The user to message. */
      get seller(): UserInfoModel {
        const { owner, ownerId: userId, contactName: nickName } = this;
        return owner?.userId ? owner : Author.fromJson({ nickName, ...owner, userId });
      },
      /** In yuan, read from `shipping`; undefined if the fee is unreadable. */
      get shippingFee(): number | undefined {
        if (!this.isSent) return 0;
        const [, fee] = this.shipping.split(':');
        return fee === undefined ? 0 : price('fee')({ fee });
      },
    },
  );
};
export type Listing = Model<ReturnType<typeof recordOf>>;

/** Reads a listing: a second-hand item, a home or an odd job. The server names their fields differently. */
export function listingOf(kind: ListingKind) {
  const record = recordOf(kind);
  return {
    fromJson(json: Json): Listing {
      const listing = record.fromJson(json);
      listing.reaction.fill({
        isLiked: json.isLike === undefined ? undefined : parseBool(json.isLike),
        likeCount: count('likeCount')(json),
        favoriteCount: count('favoriteCount')(json),
      });
      return listing;
    },
  };
}

export const itemToCardModel = (listing: Listing) =>
  new CardModel({
    kind: reactionKinds[listing.kind],
    id: listing.id,
    image: listing.pictures[0] ?? '',
    title: listing.title,
    price: listing.price || undefined,
    salePrice: listing.originalPrice,
    isShip: listing.isSent && listing.shippingFee === 0,
    userInfo: listing.owner,
  });
