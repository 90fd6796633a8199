import type { Int64 } from '../../src/app/core/utils/json_value.ts';
import { byId, type MakeDomain, paged, refuse, residentOf, timeText } from '../domain.ts';
import { moments, works } from '../seeds/posts.ts';
import type { Resident, World } from '../world.ts';
import { person } from './account.ts';
import { chance, contact, followsOf } from './friends.ts';

export interface Post {
  id: Int64;
  author: Resident;
  /** 1 image-text, 2 video. */
  type: 1 | 2;
  /** 0 work, 3 daily life. */
  dataType: number;
  title: string;
  /** Below /files/, as is the video's own file. */
  cover: string;
  media: string;
  createTime: string;
  likes: Set<Resident>;
  favorites: Set<Resident>;
}

interface Watched {
  id: Int64;
  resident: Resident;
  post: Post;
  time: string;
}

/** Who posted, liked, kept and watched what; the feed and everybody's own pages share it. */
export interface Community {
  posts: Post[];
  /** The pictures that residents chose for the top of their page. */
  covers: Map<Resident, string>;
  /** Watched videos, and the authors watched; a resident clears them apart. */
  watchedVideos: Watched[];
  watchedAuthors: Watched[];
}

export const communityOf = (world: World): Community => world.part('community', () => seed(world));

function seed(world: World): Community {
  const people = world.residents;
  const posts: Post[] = [];
  for (const [dataType, all] of [works, moments].entries()) {
    for (const [phone, entries] of Object.entries(all)) {
      const author = world.byPhone(phone) as Resident;
      entries.forEach(([title, picture], age) => {
        const isVideo = picture.startsWith('videos/');
        const id = 5001 + posts.length;
        // The first four are the ones whom developers sign in as: they like and keep more than others.
        const chosen = (share: number) =>
          people.filter((one, i) => one !== author && chance(id, i + 7) < (i < 4 ? share * 2.4 : share));
        posts.push({
          id,
          author,
          type: isVideo ? 2 : 1,
          dataType: dataType === 0 ? 0 : 3,
          title,
          cover: `${picture}.webp`,
          media: isVideo ? `${picture}.mp4` : '',
          createTime: timeText(Date.now() - (age * 2.6 + dataType + 0.2) * 86_400_000),
          likes: new Set(chosen(0.34)),
          favorites: new Set(chosen(0.16)),
        });
      });
    }
  }
  posts.sort((a, b) => b.createTime.localeCompare(a.createTime));
  const videos = posts.filter((post) => post.type === 2);
  const watched = people.slice(0, 4).flatMap((resident, i) =>
    videos
      .filter((post) => post.author !== resident)
      .map((post, j) => {
        const time = timeText(Date.now() - (j + 1) * 5 * 3_600_000);
        return { id: 7001 + i * 100 + j, resident, post, time };
      }),
  );
  return {
    posts,
    covers: new Map(),
    watchedVideos: watched,
    watchedAuthors: watched.filter(
      (one, i) =>
        i ===
        watched.findIndex(
          (other) => other.resident === one.resident && other.post.author === one.post.author,
        ),
    ),
  };
}

/** A resident's works, likes, favourites and watch history. */
export const community: MakeDomain = (world) => {
  const state = communityOf(world);
  const { posts } = state;
  const follows = followsOf(world);

  const work = (post: Post) => ({
    id: post.id,
    userId: post.author.id,
    title: post.title,
    description: post.title,
    type: post.type,
    dataType: post.dataType,
    coverUrl: world.file(post.cover),
    mediaUrl: world.file(post.media),
    createTime: post.createTime,
    likeCount: post.likes.size,
    favoriteCount: post.favorites.size,
  });
  const list = (found: Post[], query: Record<string, string>) => paged(found.map(work), query);

  const has = (text: string, part = '') => text.includes(part);
  const ids = (joined: string | undefined) => new Set(joined?.split(','));

  return {
    calls: {
      'GET community/my/videos/published': ({ query, resident }) => {
        const author = world.resident(query.userId) ?? resident;
        const matches = (post: Post) =>
          post.author === author &&
          (query.dataType === undefined || post.dataType === Number(query.dataType)) &&
          (query.type === undefined || post.type === Number(query.type)) &&
          has(post.title, query.title);
        return list(posts.filter(matches), query);
      },
      'GET community/my/videos/liked': ({ query, resident }) =>
        list(
          posts.filter((post) => post.likes.has(resident)),
          query,
        ),
      'GET community/my/videos/favorites': ({ query, resident }) =>
        list(
          posts.filter((post) => post.favorites.has(resident)),
          query,
        ),
      'GET community/my/videos/recommendation': ({ query, resident }) => {
        const others = posts.filter((post) => post.author !== resident && post.dataType === 0);
        return list(
          others.sort((a, b) => b.likes.size - a.likes.size),
          query,
        );
      },
      'GET community/my/videos/browsed': ({ query, resident }) => {
        const mine = state.watchedVideos.filter(
          ({ resident: by, post }) => by === resident && has(post.title, query.description),
        );
        return paged(
          mine.map(({ post, time }) => ({ ...work(post), createTime: time })),
          query,
        );
      },
      'DELETE community/posts/:ids': ({ params, resident }) => {
        const gone = ids(params.ids);
        for (const post of posts.filter((one) => gone.has(String(one.id)))) {
          if (post.author !== resident) refuse('只能删除自己的作品');
          posts.splice(posts.indexOf(post), 1);
        }
      },

      'GET im/myFriend/communityStats': ({ query, resident }) => {
        const whom = query.userId ? residentOf(world, query.userId) : resident;
        const own = posts.filter((post) => post.author === whom);
        return {
          ...person(world, whom),
          phone: undefined,
          remark: whom.remark,
          backgrounds: world.file(state.covers.get(whom) ?? ''),
          sex: whom.sex,
          birthday: whom.birthday,
          age: ageOf(whom.birthday),
          postLikeCount: own.reduce((sum, post) => sum + post.likes.size, 0),
          mutualFollowCount: follows.friends(whom).length,
          followingCount: follows.by(whom).length,
          followerCount: follows.followers(whom).length,
        };
      },

      'GET community/watchHistory/list': ({ query, resident }) => {
        const mine = state.watchedAuthors.filter(
          ({ resident: by, post }) => by === resident && has(post.author.nickName, query.title),
        );
        const rows = mine.map(({ id, post, time }) => ({
          id,
          videoId: post.id,
          fouseUserId: post.author.id,
          fouseUser: contact(world, post.author),
          fouse: follows.has(resident, post.author) ? 1 : 0,
          updatedAt: time,
          time,
        }));
        return paged(rows, query);
      },
      'POST community/watchHistory': ({ body, resident }) => {
        const post = byId(posts, body.videoId) ?? refuse('视频不存在');
        const entry = { id: world.newId(), resident, post, time: timeText(Date.now()) };
        const others = (seen: Watched[], same: (one: Watched) => boolean) =>
          seen.filter((one) => one.resident !== resident || !same(one));
        state.watchedVideos = [entry, ...others(state.watchedVideos, (one) => one.post === post)];
        state.watchedAuthors = [
          entry,
          ...others(state.watchedAuthors, (one) => one.post.author === post.author),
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
        const editable = ['nickName', 'remark', 'sex', 'birthday'] as const;
        for (const key of editable) {
          if (body[key] !== undefined) Object.assign(resident, { [key]: String(body[key] ?? '') });
        }
        const picture = (address: unknown) => String(address).split('/files/')[1] ?? '';
        if (body.avatar !== undefined) resident.avatar = picture(body.avatar);
        if (body.backgrounds !== undefined) state.covers.set(resident, picture(body.backgrounds));
      },
      'GET points/points/accounts/me/summary': ({ resident }) => {
        const likes = posts.filter(({ author }) => author === resident).flatMap((post) => [...post.likes]);
        return { balance: likes.length * 10, balanceYuan: likes.length / 10 };
      },
      'GET system/user/list2': ({ query }) => {
        const found = world.residents.filter((one) => has(one.nickName, query.nickName));
        return paged(
          found.map((one) => person(world, one)),
          query,
        );
      },
    },
  };
};

function ageOf(birthday: string): number | undefined {
  if (!birthday) return undefined;
  const [now, born] = [timeText(Date.now()), birthday];
  return Number(now.slice(0, 4)) - Number(born.slice(0, 4)) - (now.slice(5, 10) < born.slice(5) ? 1 : 0);
}
