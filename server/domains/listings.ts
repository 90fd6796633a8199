import type { Json } from '../../src/app/core/utils/json_value.ts';
import { type Call, type Handler, type MakeDomain, paged, refuse, timeText } from '../domain.ts';
import { fenOf } from '../shared/ledger.ts';
import { type Listing, listingsOf, ownListing, removeListings, setShelf } from '../shared/listings.ts';
import { reprice } from '../shared/orders.ts';
import { reactionCount } from '../shared/reactions.ts';

/** Each kind has its own calls, with its own names for the same things. */
const kinds = {
  secondHand: {
    path: 'secondHandItem',
    id: 'itemId',
    owner: 'sellerId',
    shelf: 'status',
    on: 1,
    off: 3,
    price: 'price',
  },
  house: {
    path: 'houseInfo',
    id: 'houseId',
    owner: 'ownerId',
    shelf: 'status',
    on: 1,
    off: 0,
    price: 'price',
  },
  gig: {
    path: 'gigPost',
    id: 'id',
    owner: 'userId',
    shelf: 'auditStatus',
    on: 3,
    off: 4,
    price: 'priceAmount',
  },
} as const;

/** Odd jobs, houses and second-hand goods that residents offer. */
export const listings: MakeDomain = (world) => {
  const row = (kind: keyof typeof kinds, listing: Listing): Json => {
    const { id, owner, title, text, pictures, place, fen, shelf, views, time, more } = listing;
    const names = kinds[kind];
    return {
      ...more,
      ...place,
      [names.id]: id,
      [names.owner]: owner.id,
      title,
      description: text,
      images: pictures.map((picture) => world.file(picture)).join(','),
      [names.price]: fen / 100,
      [names.shelf]: shelf === 'on' ? names.on : names.off,
      viewCount: views,
      shareCount: 0,
      favoriteCount: reactionCount(world, 'favorite', listing),
      createTime: timeText(time),
    };
  };

  /** What the resident themselves published, by shelf. */
  const mine =
    (kind: keyof typeof kinds) =>
    ({ query, resident }: Call) => {
      const { owner, shelf, on } = kinds[kind];
      if (query[owner] !== String(resident.id)) refuse('只能查看自己发布的内容');
      const found = listingsOf(world).filter(
        (one) =>
          one.kind === kind &&
          one.owner === resident &&
          one.shelf === (query[shelf] === String(on) ? 'on' : 'off') &&
          one.title.includes(query.title ?? ''),
      );
      return paged(
        found.map((one) => row(kind, one)),
        query,
      );
    };

  const change =
    (kind: keyof typeof kinds) =>
    ({ body, resident }: Call) => {
      const { id, shelf, on, price } = kinds[kind];
      const listing = ownListing(world, resident, body[id]);
      if (listing.kind !== kind) refuse('内容不存在或已删除');
      if (body[price] !== undefined) reprice(world, listing, fenOf(body[price]));
      if (body[shelf] !== undefined) setShelf(listing, body[shelf] === on ? 'on' : 'off');
    };

  const calls: Record<string, Handler> = {};
  for (const kind of ['secondHand', 'house', 'gig'] as const) {
    const { path } = kinds[kind];
    calls[`GET community/${path}/list2`] = mine(kind);
    calls[`PUT community/${path}`] = change(kind);
    calls[`DELETE community/${path}/:ids`] = ({ params, resident }) =>
      removeListings(world, resident, params.ids);
  }
  return { calls };
};
