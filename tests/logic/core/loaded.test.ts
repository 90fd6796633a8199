import { expect, test } from 'vitest';
import { Failure, SignedOut } from '@/app/core/utils/failure';
import { Loaded } from '@/app/core/utils/loaded';
import { PagedList } from '@/app/core/utils/paged_list';

test('an overtaken refresh resolves only once the newest record has loaded', async () => {
  const answers: ((text: string) => void)[] = [];
  const record = new Loaded(() => new Promise<string>((answer) => answers.push(answer)));
  const seen = record.refresh().then(() => record.value);
  record.refresh();
  answers[0]?.('old');
  await Promise.resolve();
  answers[1]?.('new');
  expect(await seen).toBe('new');
});

test.each([
  ['温馨提示:网络连接失败', new Failure('温馨提示:网络连接失败')],
  ['', new SignedOut()],
])('a failed refresh keeps the loaded data and sets the error "%s"', async (reason, error) => {
  const answers = { text: 'old', rows: ['old'] };
  const fetch = { now: async () => answers };
  const shown = [new Loaded(() => fetch.now()), new PagedList(() => fetch.now())] as const;
  await Promise.all(shown.map((one) => one.refresh()));
  fetch.now = () => Promise.reject(error);
  await Promise.all(shown.map((one) => one.refresh()));
  expect([shown[0].value, shown[1].items]).toEqual([answers, ['old']]);
  expect(shown.map((one) => one.error)).toEqual([reason, reason]);
});
