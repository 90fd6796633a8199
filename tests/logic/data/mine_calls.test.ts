import { beforeEach, expect, test } from 'vitest';
import { getCommunityGroupbuyRecentList } from '@/app/data/providers/community_groupbuy';
import { rejectEmploymentReceivedOrder } from '@/app/data/providers/employment';
import {
  addCommunityWatchHistory,
  deleteCommunityWatchHistory,
  getCommunityStats,
  getMyFollowerList,
  getMyFollowingList,
  getMyVideosBrowsed,
  getMyVideosPublished,
} from '@/app/data/providers/mine';
import { getUserList } from '@/app/data/providers/user';
import { setHttpTransport } from '@/platform/http_transport';

let sent: string[];
let reply: string;

beforeEach(() => {
  sent = [];
  reply = '{"code":200}';
  setHttpTransport(async ({ method, url, body }) => {
    const { pathname, search } = new URL(url);
    sent.push([method, pathname.slice(1) + decodeURI(search), body].filter(Boolean).join(' '));
    return { status: 200, text: reply };
  });
});

const watched = { videoId: 8, userId: 1, title: '散步', authorId: 0, position: 0, duration: 0 };
const works = 'GET community/my/videos';

test.each([
  [
    () => getMyVideosPublished(1, 2, { dataType: 0, title: ' ' }),
    [`${works}/published?userId=1&pageNum=2&pageSize=18&dataType=0`],
  ],
  [
    () => getMyVideosBrowsed(' 花 ', 1, 1),
    [`${works}/browsed?userId=1&pageNum=1&pageSize=18&type=2&description=花`],
  ],
  [() => getCommunityStats({ userId: -1 }), ['GET im/myFriend/communityStats']],
  [() => getUserList(1, { nickName: '林' }), ['GET system/user/list2?pageNum=1&pageSize=15&nickName=林']],
  [
    () => addCommunityWatchHistory(watched),
    ['POST community/watchHistory {"userId":1,"title":"散步","type":2,"videoId":8,"lastPosition":0}'],
  ],
  [() => deleteCommunityWatchHistory([3, 14]), ['DELETE community/watchHistory/3,14']],
  [() => deleteCommunityWatchHistory([]), []],
  [() => rejectEmploymentReceivedOrder(5, ' '), ['POST community/gigOrder/cancel {"orderId":5}']],
])('sends the expected request %#', async (call, expected) => {
  await call();
  expect(sent).toEqual(expected);
});

test('reads followers from a nested list, and skips those without an id', async () => {
  reply = '{"code":200,"data":{"followers":[{"userId":5},{"userId":0},"x"]}}';
  expect((await getMyFollowerList()).map(({ id }) => id)).toEqual([5]);
  expect(await getMyFollowingList()).toEqual([]);
});

test('reads groups from `data`, also next to empty `rows`', async () => {
  reply = '{"code":200,"rows":[],"data":[{"id":5}]}';
  expect((await getCommunityGroupbuyRecentList(1)).rows).toMatchObject([{ id: 5 }]);
});

test('an unreadable reply rejects instead of passing for an empty list', async () => {
  reply = '{"code":200,"rows":{},"data":[]}';
  await expect(getMyVideosPublished(1, 1)).rejects.toThrow('温馨提示:');
  await expect(getCommunityStats()).rejects.toThrow('温馨提示:');
});
