import { beforeEach, expect, test } from 'vitest';
import { nav } from '@/app/core/navigation/navigator';
import { reactions } from '@/app/data/services/reactions';
import { WatchHistoryController } from '@/app/modules/watch_history/controllers/watch_history_controller';
import { setHttpTransport } from '@/platform/http_transport';
import { eventually } from '../eventually.ts';
import { sendWithFetch, server, withServer, xiaoman } from '../stand_in.ts';

withServer({ as: xiaoman });

let history: WatchHistoryController;

beforeEach(() => {
  history = new WatchHistoryController();
});

async function clearVideos() {
  const clearing = history.clearCurrent();
  await eventually(() => expect(nav.top).toBeDefined());
  nav.pop(true);
  await clearing;
}

test('clearing removes the videos of all pages, or all found ones during a search', async () => {
  const smallPages = (url: string) => url.replace('pageSize=18', 'pageSize=5');
  setHttpTransport((request) => sendWithFetch({ ...request, url: smallPages(request.url) }));
  history.selectTab(1);
  await history.videos.refresh();
  expect(history.videos.hasMore).toBe(true);
  const { length } = history.videos.items;

  // During a search, only the found videos are removed.
  history.keywords[1] = '爷爷';
  await history.videos.reload();
  const found = history.videos.items.length;
  expect(found).toBeGreaterThan(0);
  await clearVideos();
  await eventually(() => expect(history.videos.items).toHaveLength(length));
  expect(history.videos.items.some(({ title }) => title.includes('爷爷'))).toBe(false);

  await clearVideos();
  await eventually(() => expect(history.videos.isEmpty).toBe(true));
});

test('clearing stops when the server keeps the videos that it should delete', async () => {
  history.selectTab(1);
  await history.videos.refresh();
  const [first] = history.videos.items;
  const removal = `community/history/${history.videos.items.map(({ id }) => id).join()}`;
  server.control.next(removal, { envelope: { code: 200 } });
  await clearVideos();
  expect(server.control.requestsTo(removal)).toHaveLength(1);
  await eventually(() => expect(history.videos.isLoading).toBe(false));
  expect(history.videos.items[0]?.id).toBe(first?.id);
});

test('deleted authors disappear, and a day that spans two pages has one title', async () => {
  await history.authors.refresh();
  await history.authors.loadMore();
  const titles = history.authorRows.flatMap((row) => ('title' in row ? row.title : []));
  expect(new Set(titles).size).toBe(titles.length);
  const [first, second] = history.authors.items;
  if (!first || !second) throw new Error('nothing was watched');
  history.startEditing();
  history.toggleSelected(first.id);
  await history.deleteSelected();
  expect([history.isEditing, history.authors.items[0]?.id]).toEqual([false, second.id]);
});

test('a follow shows in every row of the author, and is taken back when refused', async () => {
  await history.authors.refresh();
  const author = history.authors.items.find(({ fouse }) => fouse !== 1);
  if (!author) throw new Error('everybody is followed');
  server.control.next('community/focus', { envelope: { code: 500, msg: '操作太频繁' } });
  await history.followUser(author);
  expect(reactions.isFollowing(author.authorId)).toBe(false);
  await history.followUser(author);
  expect(reactions.isFollowing(author.authorId)).toBe(true);
});
