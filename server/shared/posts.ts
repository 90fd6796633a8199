import type { Json } from '../../src/app/core/utils/json_value.ts';
import { timeText } from '../domain.ts';
import type { Resident, World } from '../world.ts';
import { type Listing, listingsOf } from './listings.ts';
import { commentsOn, reacted, reactionCount } from './reactions.ts';

/** Articles and videos, the latest first. */
export const postsOf = (world: World): Listing[] =>
  listingsOf(world).filter(({ kind }) => kind === 'article' || kind === 'video');

/** Whether `resident` can see a post. `visibility` 6 shows it only to its owner, 2 only on the owner's page. */
export const shownTo = (resident: Resident, { owner, more }: Listing, where?: 'their page'): boolean =>
  owner === resident || (more.visibility !== 6 && (more.visibility !== 2 || where !== undefined));

/** The comments on a post, without replies to comments. */
const threadsOn = (world: World, post: Listing) => commentsOn(world, post).filter(({ parent }) => !parent);

/** A post as the app gets it in lists and on its own page, with the reactions of `resident`. */
export function postJson(world: World, resident: Resident, post: Listing): Json {
  const { owner, place } = post;
  return {
    id: post.id,
    userId: owner.id,
    title: post.title,
    description: post.text,
    type: post.kind === 'video' ? 2 : 1,
    dataType: post.more.dataType,
    categoryName: post.more.categoryName,
    coverUrl: world.file(post.pictures[0] ?? ''),
    mediaUrl: (post.video ? [post.video] : post.pictures).map((name) => world.file(name)).join(),
    createTime: timeText(post.time),
    createdAt: timeText(post.time).slice(0, 10),
    time: agoText(post.time),
    publisherUser: { ownerId: owner.id, nickName: owner.nickName, avatar: world.file(owner.avatar) },
    viewCount: post.views,
    likeCount: reactionCount(world, 'like', post),
    favoriteCount: reactionCount(world, 'favorite', post),
    commentCount: threadsOn(world, post).length,
    like: reacted(world, resident, 'like', post) ? 1 : 0,
    favorites: reacted(world, resident, 'favorite', post) ? 1 : 0,
    ...(post.more.showLocation !== 0 && {
      province: place.province,
      city: place.city,
      district: place.district,
      street: place.street,
      address: place.address,
      poiName: place.poiName,
      adCode: place.adCode,
    }),
  };
}

const minute = 60_000;

/** "3小时前", as people say it. */
export function agoText(time: number): string {
  const minutes = Math.floor((Date.now() - time) / minute);
  if (minutes < 1) return '刚刚';
  if (minutes < 60) return `${minutes}分钟前`;
  if (minutes < 24 * 60) return `${Math.floor(minutes / 60)}小时前`;
  if (minutes < 7 * 24 * 60) return `${Math.floor(minutes / 60 / 24)}天前`;
  return timeText(time).slice(5, 10);
}
