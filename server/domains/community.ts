import { type Int64, type Json, parseInt64 } from '../../src/app/core/utils/json_value.ts';
import {
  ageOf,
  byId,
  Envelope,
  type MakeDomain,
  paged,
  refuse,
  requireFields,
  residentOf,
  timeText,
} from '../domain.ts';
import {
  kindOf,
  type Listing,
  listingsOf,
  publish,
  published,
  removeListings,
  spotOf,
} from '../shared/listings.ts';
import { postJson, postsOf, shownTo } from '../shared/posts.ts';
import { react, reacted, reactedTo, reactionCount } from '../shared/reactions.ts';
import type { Resident, World } from '../world.ts';
import { person } from './account.ts';
import { contact, followsOf } from './friends.ts';

interface Watched {
  id: Int64;
  resident: Resident;
  post: Listing;
  time: string;
}

interface Community {
  /** The pictures that residents chose for the top of their page. */
  covers: Map<Resident, string>;
  /** The watch history: a list of videos and one of their authors, which a resident clears separately. */
  watchedVideos: Watched[];
  watchedAuthors: Watched[];
}

/** The fields in the query of a resident's lists. */
const ownPage = 'userId pageNum pageSize';

/** The fields of calls about likes, favourites and dislikes. */
const reactionKeys = 'typeId postId userId';

const postKeys = {
  numbers:
    `${published.numbers} id userId type visibility showLocation allowDownload allowShare allowComment ` +
    'contentType domainCategory commentScope like favorites',
  texts: `${published.texts} adCode createTime createdAt time categoryName mediaUrl coverUrl blockList`,
};

function seed(world: World): Community {
  const videos = postsOf(world).filter(({ kind }) => kind === 'video');
  const watched = world.residents.slice(0, 4).flatMap((resident) =>
    videos
      .filter((post) => post.owner !== resident)
      .map((post, i) => {
        const time = timeText(Date.now() - (i + 1) * 5 * 3_600_000);
        return { id: world.newId(), resident, post, time };
      }),
  );
  const isFirstOfAuthor = (one: Watched) =>
    one === watched.find(({ resident, post }) => resident === one.resident && post.owner === one.post.owner);
  return { covers: new Map(), watchedVideos: watched, watchedAuthors: watched.filter(isFirstOfAuthor) };
}

/** A resident's works, likes, favourites and watch history. */
export const community: MakeDomain = (world) => {
  const state = seed(world);
  const follows = followsOf(world);

  const list = (resident: Resident, found: Listing[], query: Record<string, string>) => {
    requireFields(query, { texts: ownPage });
    return paged(found, query, (post) => postJson(world, resident, post));
  };
  const reactedPosts = (resident: Resident, how: 'like' | 'favorite') => {
    const posts = postsOf(world);
    return reactedTo(world, resident, how).flatMap(({ id }) => byId(posts, id) ?? []);
  };

  const has = (text: string, part = '') => text.includes(part);
  const ids = (joined: string | undefined) => new Set(joined?.split(','));

  const turn = (
    by: Resident,
    how: 'like' | 'favorite' | 'dislike',
    { typeId, postId }: Json,
    name: string,
  ) => {
    const id = parseInt64(String(postId)) ?? refuse('内容不存在');
    const kind = kindOf(typeId);
    // The app also sends 6 (comment) for music, which isn't among the listings.
    if (kind !== 'comment' && !byId(listingsOf(world), id)) refuse('内容不存在或已删除');
    const isOn = react(world, by, how, { kind, id });
    return new Envelope({ data: isOn, msg: isOn ? `${name}成功` : `已取消${name}` });
  };

  const own = (by: Resident, how: 'like' | 'favorite', query: Json) => {
    requireFields(query, { texts: reactionKeys });
    const { typeId, postId } = query;
    const target = { kind: kindOf(typeId), id: parseInt64(String(postId)) ?? refuse('内容不存在') };
    return paged(reacted(world, by, how, target) ? [{ typeId, postId: target.id, userId: by.id }] : [], {});
  };

  return {
    calls: {
      'POST community/likes/like': ({ query, resident }) => {
        requireFields(query, { texts: reactionKeys });
        return turn(resident, 'like', query, '点赞');
      },
      'POST community/favorites/addOrDelFavorites': ({ body, resident }) => {
        requireFields(body, { numbers: reactionKeys });
        return turn(resident, 'favorite', body, '收藏');
      },
      'POST community/nolike': ({ body, resident }) => {
        requireFields(body, { numbers: reactionKeys });
        return turn(resident, 'dislike', body, '点踩');
      },

      'GET community/likes/list': ({ query, resident }) => own(resident, 'like', query),
      'GET community/favorites/list': ({ query, resident }) => own(resident, 'favorite', query),

      'POST community/posts': ({ body, resident }) => {
        requireFields(body, postKeys);
        const isVideo = Number(body.type) === 2;
        const names = (addresses: unknown) =>
          String(addresses ?? '')
            .split(',')
            .map((address) => world.fileName(address))
            .filter(Boolean);
        const media = names(body.mediaUrl);
        if (media.length === 0) refuse(isVideo ? '请上传视频' : '请上传图片');
        const post = publish(world, resident, {
          kind: isVideo ? 'video' : 'article',
          title: String(body.title ?? '').trim() || refuse('请输入文字内容'),
          text: String(body.description ?? ''),
          pictures: isVideo ? names(body.coverUrl) : media,
          video: isVideo ? media[0] : undefined,
          place: spotOf(body),
          more: {
            dataType: 0,
            categoryName: body.categoryName,
            visibility: Number(body.visibility),
            showLocation: Number(body.showLocation),
          },
        });
        return new Envelope({ data: postJson(world, resident, post), msg: '发布成功' });
      },
      'GET community/my/videos/published': ({ query, resident }) => {
        const author = world.resident(query.userId) ?? resident;
        const matches = (post: Listing) =>
          post.owner === author &&
          shownTo(resident, post, 'their page') &&
          (query.dataType === undefined || post.more.dataType === Number(query.dataType)) &&
          (query.type === undefined || post.kind === (query.type === '2' ? 'video' : 'article')) &&
          has(post.title, query.title);
        return list(resident, postsOf(world).filter(matches), query);
      },
      'GET community/my/videos/liked': ({ query, resident }) =>
        list(resident, reactedPosts(resident, 'like'), query),
      'GET community/my/videos/favorites': ({ query, resident }) =>
        list(resident, reactedPosts(resident, 'favorite'), query),
      'GET community/my/videos/recommendation': ({ query, resident }) => {
        const likes = (post: Listing) => reactionCount(world, 'like', post);
        const others = postsOf(world).filter(
          (post) => post.owner !== resident && shownTo(resident, post) && post.more.dataType === 0,
        );
        return list(
          resident,
          others.sort((a, b) => likes(b) - likes(a)),
          query,
        );
      },
      'GET community/my/videos/browsed': ({ query, resident }) => {
        requireFields(query, { texts: ownPage });
        if (query.type !== '2') refuse('只能查看视频记录');
        const mine = state.watchedVideos.filter(
          ({ resident: by, post }) => by === resident && has(post.title, query.description),
        );
        return paged(mine, query, ({ post, time }) => ({
          ...postJson(world, resident, post),
          createTime: time,
        }));
      },
      'DELETE community/posts/:ids': ({ params, resident }) => removeListings(world, resident, params.ids),

      'GET im/myFriend/communityStats': ({ query, resident }) => {
        const whom = query.userId ? residentOf(world, query.userId) : resident;
        const own = postsOf(world).filter((post) => post.owner === whom);
        return {
          ...person(world, whom),
          phone: undefined,
          remark: whom.remark,
          backgrounds: world.file(state.covers.get(whom) ?? ''),
          sex: whom.sex,
          birthday: whom.birthday,
          age: ageOf(whom.birthday, world.now()),
          postLikeCount: own.reduce((sum, post) => sum + reactionCount(world, 'like', post), 0),
          mutualFollowCount: follows.friends(whom).length,
          followingCount: follows.by(whom).length,
          followerCount: follows.followers(whom).length,
        };
      },

      'GET community/watchHistory/list': ({ query, resident }) => {
        requireFields(query, { texts: ownPage });
        const mine = state.watchedAuthors.filter(
          ({ resident: by, post }) => by === resident && has(post.owner.nickName, query.title),
        );
        const rows = mine.map(({ id, post, time }) => ({
          id,
          videoId: post.id,
          fouseUserId: post.owner.id,
          fouseUser: contact(world, post.owner),
          fouse: follows.has(resident, post.owner) ? 1 : 0,
          updatedAt: time,
          time,
        }));
        return paged(rows, query);
      },
      'POST community/watchHistory': ({ body, resident }) => {
        const numbers = 'userId type videoId fouseUserId? lastPosition? totalDuration?';
        requireFields(body, { numbers, texts: 'title' });
        const post = byId(postsOf(world), body.videoId) ?? refuse('视频不存在');
        const entry = { id: world.newId(), resident, post, time: timeText(Date.now()) };
        const others = (seen: Watched[], same: (one: Watched) => boolean) =>
          seen.filter((one) => one.resident !== resident || !same(one));
        state.watchedVideos = [entry, ...others(state.watchedVideos, (one) => one.post === post)];
        state.watchedAuthors = [
          entry,
          ...others(state.watchedAuthors, (one) => one.post.owner === post.owner),
        ];
      },
      // Watched videos are removed by their own ids, watched authors by those of the entries.
      'DELETE community/history/:ids': ({ params, resident }) => {
        const gone = ids(params.ids);
        state.watchedVideos = state.watchedVideos.filter(
          (one) => one.resident !== resident || !gone.has(String(one.post.id)),
        );
      },
      'DELETE community/watchHistory/:ids': ({ params, resident }) => {
        const gone = ids(params.ids);
        state.watchedAuthors = state.watchedAuthors.filter(
          (one) => one.resident !== resident || !gone.has(String(one.id)),
        );
      },

      'PUT system/user/profile': ({ body, resident }) => {
        requireFields(body, { numbers: 'userId' });
        const editable = ['nickName', 'remark', 'sex', 'birthday'] as const;
        for (const key of editable) {
          if (body[key] !== undefined) Object.assign(resident, { [key]: String(body[key] ?? '') });
        }
        if (body.avatar !== undefined) resident.avatar = world.fileName(body.avatar);
        if (body.backgrounds !== undefined) state.covers.set(resident, world.fileName(body.backgrounds));
      },
      'GET system/user/list2': ({ query }) => {
        const found = world.residents.filter((one) => has(one.nickName, query.nickName));
        return paged(found, query, (one) => person(world, one));
      },
    },
  };
};
