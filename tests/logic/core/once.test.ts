import { autorun, makeAutoObservable } from 'mobx';
import { expect, test, vi } from 'vitest';
import { Failure, SignedOut } from '@/app/core/utils/failure';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';

test('a second call is ignored until the first has finished, and isRunning is observable', async () => {
  let finish = (_: string) => {};
  const sent = vi.fn(() => new Promise<string>((resolve) => (finish = resolve)));
  class Page {
    save = once(sent);
    constructor() {
      makeAutoObservable(this, {}, { autoBind: true });
    }
  }
  const { save } = new Page();
  const seen: boolean[] = [];
  autorun(() => seen.push(save.isRunning));
  const first = save();
  expect(await save()).toBeUndefined();
  finish('saved');
  expect(await first).toBe('saved');
  expect(sent).toHaveBeenCalledTimes(1);
  expect(seen).toEqual([false, true, false]);
  save();
  expect(sent).toHaveBeenCalledTimes(2);
});

test('only reasons that are meant for residents are shown to them', async () => {
  const shown: string[] = [];
  for (const error of [new Failure('温馨提示:库存不足'), new SignedOut(), new TypeError('x is undefined')]) {
    await once(
      () => Promise.reject(error),
      (reason) => shown.push(reason),
    )();
  }
  expect(shown).toEqual(['温馨提示:库存不足', '操作失败，请重试']);
});

test('a record keeps its last good value, and an older answer never replaces a newer one', async () => {
  const answers: ((value: number | Error) => void)[] = [];
  const record = new Loaded(
    () =>
      new Promise<number>((resolve, reject) =>
        answers.push((value) => (typeof value === 'number' ? resolve(value) : reject(value))),
      ),
  );
  const first = record.refresh();
  const second = record.refresh();
  answers[1]?.(2);
  await second;
  answers[0]?.(1);
  await first;
  expect(record.value).toBe(2);
  const third = record.refresh();
  answers[2]?.(new Failure('温馨提示:网络不太顺畅'));
  await third;
  expect([record.value, record.error, record.isLoading]).toEqual([2, '温馨提示:网络不太顺畅', false]);
});
