import { expect, test } from 'vitest';
import { PagedList, type PageOfRows } from '../../../src/app/core/utils/paged_list.ts';

/** A server whose answers come when the test says so. */
function slowServer() {
  const waiting: ((answer: PageOfRows<string> | Error) => void)[] = [];
  const fetch = () =>
    new Promise<PageOfRows<string>>((resolve, reject) => {
      waiting.push((answer) => (answer instanceof Error ? reject(answer) : resolve(answer)));
    });
  return { fetch, waiting };
}

test('a late answer to an earlier filter is dropped', async () => {
  const { fetch, waiting } = slowServer();
  const list = new PagedList(fetch, { size: 2 });
  const first = list.reload();
  const second = list.reload();
  waiting[1]?.({ rows: ['新'] });
  await second;
  waiting[0]?.({ rows: ['旧', '旧'] });
  await first;
  expect(list.items).toEqual(['新']);
  expect([list.isLoading, list.hasMore]).toEqual([false, false]);
});

test('a failed next page keeps the rows, and the retry asks for the same page', async () => {
  const asked: number[] = [];
  const answers = [
    { rows: ['a', 'b'], total: 4 },
    new Error('温馨提示:网络连接失败'),
    { rows: ['c', 'd'], total: 4 },
  ];
  const list = new PagedList(
    async (page) => {
      asked.push(page);
      const answer = answers.shift();
      if (answer instanceof Error) throw answer;
      return answer as PageOfRows<string>;
    },
    { size: 2 },
  );
  await list.reload();
  await list.loadMore();
  expect([list.items, list.error]).toEqual([['a', 'b'], '网络连接失败']);
  await list.loadMore();
  expect([list.items, list.hasMore]).toEqual([['a', 'b', 'c', 'd'], false]);
  await list.loadMore();
  expect(asked).toEqual([1, 2, 2]);
});
