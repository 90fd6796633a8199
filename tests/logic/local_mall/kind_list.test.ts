import { expect, test } from 'vitest';
import { Failure } from '@/app/core/utils/failure';
import { Loaded } from '@/app/core/utils/loaded';
import type { LocalMallChannelModel } from '@/app/data/models/local_mall_api';
import { KindList } from '@/app/modules/local_mall/controllers/kind_list';

test('when the kinds fail to load, the products show an error to retry instead of an empty list', async () => {
  const answers = [
    Promise.reject(new Failure('网络不太顺畅')),
    Promise.resolve([{ id: 1, children: [{ id: 7 }] } as unknown as LocalMallChannelModel]),
  ];
  const types = new Loaded(() => answers.shift() as Promise<LocalMallChannelModel[]>);
  const { products } = new KindList(types, { firstTypeId: 1 }, async ({ classId }) => ({ rows: [classId] }));
  // Another page may have asked for the kinds already.
  types.open();
  await products.open();
  expect(products.error).toBe('网络不太顺畅');
  await products.retry();
  expect(products.items).toEqual([7]);
});
