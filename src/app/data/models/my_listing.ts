import type { Json } from '@/app/core/utils/json_value';
import { countRule, intRule, type Model, model, realRule, textRule } from '@/app/core/utils/readers';
import { picturesRule } from './picture_address';

/** The server's paths, field names and state numbers for each kind of listing. */
export const listingNames = {
  secondHand: {
    path: 'secondHandItem',
    id: 'itemId',
    otherId: 'secondHandItemId',
    owner: 'sellerId',
    shelf: 'status',
    on: 1,
    off: 3,
    price: 'price',
  },
  house: {
    path: 'houseInfo',
    id: 'houseId',
    otherId: 'houseInfoId',
    owner: 'ownerId',
    shelf: 'status',
    on: 1,
    off: 0,
    price: 'price',
  },
  job: {
    path: 'gigPost',
    id: 'id',
    otherId: 'gigPostId',
    owner: 'userId',
    shelf: 'auditStatus',
    on: 3,
    off: 4,
    price: 'priceAmount',
  },
} as const;
export type ListingKind = keyof typeof listingNames;

/** `auditStatus` of new jobs, which are reviewed before neighbours can see them. */
export const inReview = 2;

/** Reads the id of a listing, whose name differs between replies. */
export const listingId = (kind: ListingKind) =>
  intRule({ pick: 'nonZero' })(listingNames[kind].id, listingNames[kind].otherId, 'id', 'postId');

const text = textRule({ trim: true });
const count = countRule();
const real = realRule();

/** "2" or "1.5" */
const shortNumber = (value: number) => String(Number(value.toFixed(2)));

const notes: Record<ListingKind, (json: Json) => (string | false)[]> = {
  secondHand: () => [],
  house: (json) => [
    text('rentType')(json),
    text('roomLayout')(json),
    real('area')(json) > 0 && `${Math.round(real('area')(json))}m²`,
  ],
  job: (json) => {
    const [units, unit] = [real('priceUnitCount')(json), text('priceUnit')(json)];
    return [
      text('jobType')(json),
      text('experience')(json),
      units > 0 && unit !== '' && `${shortNumber(units)}${unit}`,
    ];
  },
};
const missing = { secondHand: '', house: '房源信息待完善', job: '用工信息待完善' };

/** Reads one of the resident's own listings. */
export function listingReader(kind: ListingKind) {
  const { id: idName, price, shelf, off } = listingNames[kind];
  const id = listingId(kind);
  return model({
    kind: () => kind,
    id,
    title: text('title'),
    description: text('description'),
    pictures: picturesRule('images'),
    /** In yuan. */
    price: real(price),
    isOn: (json) => count(shelf)(json) !== off,
    isInReview: (json) => kind === 'job' && count(shelf)(json) === inReview,
    shareCount: count('shareCount'),
    viewCount: count('viewCount'),
    favoriteCount: count('favoriteCount'),
    /** Summary of a home or job: "整租 · 2室2厅 · 96m²". */
    note: (json) => notes[kind](json).filter(Boolean).join(' · ') || missing[kind],
    /** The server's whole record, for the edit form. */
    source: (json): Json => ({ ...json, [idName]: id(json) }),
  });
}
export type MyListing = Model<ReturnType<typeof listingReader>>;
