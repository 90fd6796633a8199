import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { nav } from '@/app/core/navigation/navigator';
import { services } from '@/app/core/services';
import { encodeJson, type Json } from '@/app/core/utils/json_value';
import { isToastShown } from '@/app/core/widgets/toast';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import { DictionaryService } from '@/app/data/services/dictionary_service';
import { TokenService } from '@/app/data/services/token_service';
import { MinePageController } from '@/app/modules/main_tab/controllers/mine_page_controller';
import { MerchantWebSession } from '@/app/modules/main_tab/merchant_web_session';
import { setHttpTransport } from '@/platform/http_transport';

/** Requests wait here until the test answers them, in any order. */
let waiting: { url: URL; answer: (envelope: Json) => Promise<void> }[];
let mine: MinePageController;

const settled = () => new Promise((resolve) => setTimeout(resolve));
const signIn = (userId: number) => {
  services.find(TokenService).userInfo = UserInfoModel.fromJson({ userId });
};

const pageOf = (from: number, count: number, total = 0) => ({
  code: 200,
  total,
  rows: Array.from({ length: count }, (_, i) => ({ id: from + i, type: 1 })),
});

const refused = { code: 500, msg: '服务器开小差了' };
const firstId = () => mine.works[0]?.id;

function next(list: string) {
  const request = waiting.find(({ url }) => url.pathname.endsWith(list));
  if (!request) throw new Error(`nobody asked for ${list}`);
  waiting.splice(waiting.indexOf(request), 1);
  return request;
}

beforeEach(() => {
  services.put(TokenService, new TokenService());
  services.put(DictionaryService, new DictionaryService());
  signIn(1);
  waiting = [];
  setHttpTransport(
    ({ url }) =>
      new Promise((resolve) => {
        waiting.push({
          url: new URL(url),
          answer(envelope) {
            resolve({ status: 200, text: encodeJson(envelope) });
            return settled() as Promise<void>;
          },
        });
      }),
  );
  mine = new MinePageController();
});
afterEach(() => {
  services.clear();
  vi.restoreAllMocks();
});

test('a category is fetched once, and its late response never shows in another one', async () => {
  mine.loadWorks();
  await next('published').answer(pageOf(100, 18, 40));
  expect(mine).toMatchObject({ hasMore: true, isLoadingMore: false });

  mine.selectCategory(2);
  expect(firstId()).toBe(100);
  mine.selectCategory(0);
  await next('recommendation').answer(pageOf(300, 17));
  expect(firstId()).toBe(100);

  mine.selectCategory(2);
  expect(mine.works.map(({ id }) => id)).toContain(316);
  expect(mine.hasMore).toBe(false);
  expect(waiting).toEqual([]);
});

test('after another resident signs in, the works of the previous one never show', async () => {
  mine.loadWorks();
  const stale = next('published');
  signIn(2);
  mine.refreshData();
  await next('communityStats').answer({ code: 200, data: {} });
  await stale.answer(pageOf(100, 18));
  expect(mine.works).toEqual([]);
  const fresh = next('published');
  expect(fresh.url.searchParams.get('userId')).toBe('2');
  await fresh.answer(pageOf(200, 1));
  expect(firstId()).toBe(200);
});

test('failures of a tab that has not been opened show no toast', async () => {
  mine.onInit();
  await next('communityStats').answer(refused);
  await next('published').answer(refused);
  expect(mine).toMatchObject({ hasMissedCard: true, hasFailed: true });
  expect(isToastShown()).toBe(false);
});

test('the profile card is not missing while a newer request for it is loading', async () => {
  mine.loadCommunityStats();
  const older = next('communityStats');
  mine.loadCommunityStats();
  await older.answer(refused);
  expect(mine).toMatchObject({ isCardMissing: false, hasMissedCard: false });
});

test('a failure keeps the loaded works, and loading only continues after a retry', async () => {
  mine.loadWorks();
  await next('published').answer(pageOf(100, 18));
  mine.loadMore();
  mine.loadMore();
  await next('published').answer(refused);
  expect(mine).toMatchObject({ hasMore: false, hasFailed: true });
  mine.loadMore();
  expect(waiting).toEqual([]);

  mine.retry();
  await next('communityStats').answer({ code: 200, data: { nickName: '林小满' } });
  expect(mine.displayName).toBe('林小满');
  const retry = next('published');
  expect(retry.url.searchParams.get('pageNum')).toBe('2');
  await retry.answer(pageOf(118, 1));
  expect(mine.works).toHaveLength(19);

  mine.selectCategory(4);
  await next('liked').answer(refused);
  expect(mine).toMatchObject({ works: [], hasMore: false, hasFailed: true });
  mine.retry();
  expect(mine.works).toEqual([]);
});

test('after works were deleted, each category is loaded again when it is shown', async () => {
  mine.loadWorks();
  await next('published').answer(pageOf(100, 2));
  mine.selectCategory(3);
  await next('favorites').answer(pageOf(300, 1));

  mine.refreshCurrentWorksCategory();
  expect(waiting).toEqual([]);
  expect(firstId()).toBe(300);
  expect(mine.isSwitching).toBe(false);
  mine.onVisible();
  await next('favorites').answer(pageOf(301, 1));
  expect(firstId()).toBe(301);

  mine.selectCategory(0);
  await next('published').answer(pageOf(101, 1));
  expect(mine.works.map(({ id }) => id)).toEqual([101]);
});

test('the profile card has fallbacks for missing values', async () => {
  services.find(DictionaryService).dictMap = {
    sys_user_sex: [
      { dictValue: '0', dictLabel: '男' },
      { dictValue: '2', dictLabel: '未知' },
    ] as never,
  };
  expect(mine).toMatchObject({ displayName: '澄屿坊的粉', displayUserId: '1', profileTagText: '' });
  for (const [card, tag] of [
    [{ sex: '0', age: 0 }, '男'],
    [{ sex: '2', age: 25 }, '25岁'],
    [{ sex: '0', age: 25, userId: 7 }, '男  25岁'],
  ] as const) {
    mine.loadCommunityStats();
    await next('communityStats').answer({ code: 200, data: card });
    expect(mine.profileTagText).toBe(tag);
  }
  expect(mine.displayUserId).toBe('7');
});

test("the shop opens with the resident's token and id, and not without a resident", () => {
  const push = vi.spyOn(nav, 'push').mockResolvedValue(undefined);
  vi.spyOn(MerchantWebSession, 'baseUrl', 'get').mockReturnValue('https://shop.test?from=app');
  services.find(TokenService).token = 'secret';
  mine.onMerchantTap();
  const url = 'https://shop.test/?from=app&accessToken=secret&account=&USERID=1&USER_ID=1';
  expect(push).toHaveBeenCalledExactlyOnceWith('/common/web', expect.objectContaining({ url }));
  signIn(0);
  mine.onMerchantTap();
  expect(push).toHaveBeenCalledTimes(1);
});

test('works that were liked on another tab are listed when the resident comes back', async () => {
  mine.loadWorks();
  await next('published').answer(pageOf(1, 2, 2));
  mine.selectCategory(4);
  await next('liked').answer(pageOf(10, 1, 1));
  mine.onVisible();
  expect(firstId()).toBe(10);
  await next('liked').answer(pageOf(11, 2, 2));
  expect(firstId()).toBe(11);
  mine.selectCategory(0);
  next('published');
});

test('recommended works keep their places when the resident comes back from one', async () => {
  mine.loadWorks();
  await next('published').answer(pageOf(1, 1));
  mine.selectCategory(2);
  await next('recommendation').answer(pageOf(20, 2));
  mine.onVisible();
  expect(() => next('recommendation')).toThrow();
  expect(firstId()).toBe(20);
});

test('the profile card is loaded whenever the tab opens, as there may be new followers', async () => {
  mine.loadCommunityStats();
  mine.onVisible();
  await next('communityStats').answer(refused);
  mine.onVisible();
  await next('communityStats').answer({ code: 200, data: { nickName: '林小满', followerCount: 22 } });
  mine.onVisible();
  expect(mine.displayName).toBe('林小满');
  await next('communityStats').answer({ code: 200, data: { nickName: '林小满', followerCount: 23 } });
  expect([mine.communityStats?.followerCount, waiting]).toEqual([23, []]);
});
