import type { Int64, Json } from '../../src/app/core/utils/json_value.ts';
import { byId, refuse } from '../domain.ts';
import { seedListings } from '../seeds/listings.ts';
import type { Resident, World } from '../world.ts';

const kinds = ['article', 'video', 'gig', 'house', 'secondHand', 'comment'] as const;

/** An article is a post of text and pictures. */
export type ListingKind = Exclude<(typeof kinds)[number], 'comment'>;

/** Reads the app's "typeId", which counts the kinds from 1. */
export const kindOf = (code: unknown): (typeof kinds)[number] =>
  kinds[Number(code) - 1] ?? refuse('内容类型不正确');

/** What residents publish. */
export interface Listing {
  kind: ListingKind;
  id: Int64;
  owner: Resident;
  title: string;
  text: string;
  /** Below /files/, as is the video; the first is the cover. */
  pictures: string[];
  video?: string;
  place: Spot;
  /** 0 for posts. */
  fen: number;
  shelf: 'inReview' | 'on' | 'off' | 'sold';
  views: number;
  time: number;
  /** Fields that only this kind has, as the app names them. */
  more: Json;
}

export interface Spot {
  province: string;
  city: string;
  district: string;
  street: string;
  address: string;
  poiName: string;
  adCode: string;
  latitude: number;
  longitude: number;
}

/** Fields that the app has to send for every kind of listing, in the form that `requireFields` takes. */
export const published = {
  numbers: 'viewCount likeCount commentCount favoriteCount shareCount',
  texts: 'title description province city district street address poiName',
};

/** Reads the place from a request's body. */
export const spotOf = (body: Json): Spot => {
  const text = (key: string) => String(body[key] ?? '');
  return {
    province: text('province'),
    city: text('city'),
    district: text('district'),
    street: text('street'),
    address: text('address'),
    poiName: text('poiName'),
    adCode: text('adCode'),
    latitude: Number(body.latitude ?? 0),
    longitude: Number(body.longitude ?? 0),
  };
};

/** Everything published, the latest first. */
export const listingsOf = (world: World): Listing[] => world.part('listings', () => seedListings(world));

export function publish(
  world: World,
  owner: Resident,
  what: Pick<Listing, 'kind' | 'title' | 'text' | 'pictures' | 'place'> & Partial<Listing>,
): Listing {
  const fresh = { fen: 0, shelf: 'on', views: 0, more: {} } as const;
  const listing: Listing = { ...fresh, ...what, owner, id: world.newId(), time: world.now() };
  listingsOf(world).unshift(listing);
  return listing;
}

/** A listing that its owner may change. */
export function ownListing(world: World, owner: Resident, id: unknown): Listing {
  const listing = byId(listingsOf(world), id) ?? refuse('内容不存在或已删除');
  return listing.owner === owner ? listing : refuse('只能修改自己发布的内容');
}

/** Puts a listing on the shelf or takes it off. What is sold stays sold. */
export function setShelf(listing: Listing, shelf: 'on' | 'off') {
  if (listing.shelf === 'sold') refuse('商品已售出');
  listing.shelf = shelf;
}

/** Removes the listings with the ids "17,18". Removes none if one of them isn't the owner's. */
export function removeListings(world: World, owner: Resident, ids: string | undefined) {
  const gone = (ids ?? '').split(',').map((id) => ownListing(world, owner, id));
  const all = listingsOf(world);
  for (const listing of gone) all.splice(all.indexOf(listing), 1);
}
