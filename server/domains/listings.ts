import type { Json } from '../../src/app/core/utils/json_value.ts';
import {
  byId,
  type Call,
  Envelope,
  type Handler,
  type MakeDomain,
  paged,
  refuse,
  requireFields,
  timeText,
} from '../domain.ts';
import { fenOf } from '../shared/ledger.ts';
import {
  type Listing,
  listingsOf,
  ownListing,
  publish,
  published,
  removeListings,
  setShelf,
  spotOf,
} from '../shared/listings.ts';
import { reprice } from '../shared/orders.ts';
import { commentsOn, reacted, reactionCount } from '../shared/reactions.ts';
import type { Resident } from '../world.ts';
import { person } from './account.ts';

/**
 * Each kind has its own calls, with its own names for the same things. Of its own fields, only `numbers` and `texts` are
 * kept.
 */
const kinds = {
  secondHand: {
    path: 'community/secondHandItem',
    id: 'itemId',
    owner: 'sellerId',
    shelf: 'status',
    on: 1,
    off: 3,
    price: 'price',
    person: 'sellerUser',
    numbers:
      'itemId sellerId communityId categoryId price originalPrice tradeMode supportPickup status auditStatus delFlag',
    texts: 'shippingMethods categoryName brand conditionDescription images',
  },
  house: {
    path: 'community/houseInfo',
    id: 'houseId',
    owner: 'ownerId',
    shelf: 'status',
    on: 1,
    off: 0,
    price: 'price',
    person: 'ownerUser',
    numbers: 'ownerId houseId communityId price deposit area floor totalFloors status latitude longitude',
    texts: 'remark owner tel category rentType elevator roomLayout orientation images adCode',
  },
  gig: {
    path: 'community/gigPost',
    id: 'id',
    owner: 'userId',
    shelf: 'auditStatus',
    on: 3,
    off: 4,
    price: 'priceAmount',
    person: 'publisherUser',
    numbers:
      'id userId priceAmount priceUnitCount status auditStatus latitude longitude commentRate ratingScore saleCount',
    texts: 'priceUnit images contactPhone contactName jobType experience age education adCode',
  },
} as const;

/** The state in which the app sends new odd jobs. They are public at once, unless a test sets `control.reviewsJobs`. */
const inReview = 2;

/** Odd jobs, houses and second-hand goods that residents offer. */
export const listings: MakeDomain = (world) => {
  const row = (kind: keyof typeof kinds, listing: Listing, by: Resident): Json => {
    const { id, owner, title, text, pictures, place, fen, shelf, views, time, more } = listing;
    const names = kinds[kind];
    return {
      ...more,
      ...place,
      [names.id]: id,
      [names.owner]: owner.id,
      [names.person]: person(world, owner),
      title,
      description: text,
      images: pictures.map((picture) => world.file(picture)).join(','),
      [names.price]: fen / 100,
      [names.shelf]: shelf === 'inReview' ? inReview : shelf === 'on' ? names.on : names.off,
      viewCount: views,
      shareCount: 0,
      likeCount: reactionCount(world, 'like', listing),
      commentCount: commentsOn(world, listing).length,
      favoriteCount: reactionCount(world, 'favorite', listing),
      createTime: timeText(time),
      ...(kind === 'secondHand' && { isLike: reacted(world, by, 'like', listing) }),
    };
  };

  /** Everybody's listings that are on the shelf, or the resident's own in the state that the query asks for. */
  const list =
    (kind: keyof typeof kinds) =>
    ({ query, resident }: Call) => {
      const { owner, shelf, on } = kinds[kind];
      requireFields(query, { texts: `pageNum pageSize ${shelf}` });
      const isOwn = query[owner] !== undefined;
      const shelves = { [on]: 'on', [inReview]: 'inReview' };
      if (isOwn && query[owner] !== String(resident.id)) refuse('只能查看自己发布的内容');
      const found = listingsOf(world).filter(
        (one) =>
          one.kind === kind &&
          (!isOwn || one.owner === resident) &&
          one.shelf === (isOwn ? (shelves[Number(query[shelf])] ?? 'off') : 'on') &&
          one.title.includes(query.title ?? ''),
      );
      return paged(found, query, (one) => row(kind, one, resident));
    };

  const find =
    (kind: keyof typeof kinds) =>
    ({ params, resident }: Call) => {
      const listing = byId(listingsOf(world), params.id);
      if (listing?.kind !== kind) return refuse('内容不存在或已删除');
      if (['off', 'inReview'].includes(listing.shelf) && listing.owner !== resident) refuse('该内容已下架');
      listing.views += 1;
      return row(kind, listing, resident);
    };

  /** Checks and reads the form for a listing of this kind. */
  function written(kind: keyof typeof kinds, body: Json) {
    const { numbers, texts } = kinds[kind];
    requireFields(body, { numbers: `${published.numbers} ${numbers}`, texts: `${published.texts} ${texts}` });
    const pictures = String(body.images ?? '')
      .split(',')
      .map((address) => world.fileName(address))
      .filter(Boolean);
    if (pictures.length === 0) refuse('请上传图片');
    return {
      title: String(body.title ?? '').trim() || refuse('请输入描述'),
      text: String(body.description ?? ''),
      pictures,
      place: spotOf(body),
      more: Object.fromEntries(`${numbers} ${texts}`.split(' ').map((name) => [name, body[name]])),
    };
  }

  const add =
    (kind: keyof typeof kinds) =>
    ({ body, resident }: Call) => {
      const { price, shelf, on } = kinds[kind];
      if (body[shelf] !== (kind === 'gig' ? inReview : on)) refuse(`参数不正确：${shelf}`);
      const fen = fenOf(body[price]);
      if (!(fen > 0)) refuse('请输入价格');
      const arrives = kind === 'gig' && world.control.reviewsJobs ? 'inReview' : 'on';
      const listing = publish(world, resident, { kind, fen, shelf: arrives, ...written(kind, body) });
      return new Envelope({ data: row(kind, listing, resident), msg: '发布成功' });
    };

  const change =
    (kind: keyof typeof kinds) =>
    ({ body, resident }: Call) => {
      const { id, shelf, on, price } = kinds[kind];
      const listing = ownListing(world, resident, body[id]);
      if (listing.kind !== kind) refuse('内容不存在或已删除');
      if (body.title !== undefined) Object.assign(listing, written(kind, body));
      if (body[price] !== undefined) reprice(world, listing, fenOf(body[price]));
      const isKept = kind === 'gig' && body[shelf] === inReview;
      if (body[shelf] !== undefined && !isKept) setShelf(listing, body[shelf] === on ? 'on' : 'off');
    };

  const calls: Record<string, Handler> = {};
  for (const kind of ['secondHand', 'house', 'gig'] as const) {
    const { path } = kinds[kind];
    calls[`GET ${path}/list2`] = list(kind);
    calls[`GET ${path}/:id`] = find(kind);
    calls[`POST ${path}`] = add(kind);
    calls[`PUT ${path}`] = change(kind);
    calls[`DELETE ${path}/:ids`] = ({ params, resident }) => removeListings(world, resident, params.ids);
  }
  return { calls };
};
