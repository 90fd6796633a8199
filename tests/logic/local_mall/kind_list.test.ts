import { when } from 'mobx';
import { expect, test } from 'vitest';
import { services } from '@/app/core/services';
import { Failure } from '@/app/core/utils/failure';
import { Loaded } from '@/app/core/utils/loaded';
import { LocalMallChannelModel } from '@/app/data/models/local_mall_api';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { KindList } from '@/app/modules/local_mall/controllers/kind_list';
import {
  StoreDetailController,
  storeTabs,
} from '@/app/modules/local_mall/controllers/store_detail_controller';
import { StoreGroupBuyLogic } from '@/app/modules/local_mall/controllers/store_group_buy_logic';
import { LocalMallGroupbuyCategoryController } from '@/app/modules/local_mall/groupbuy/controllers/local_mall_groupbuy_category_controller';
import { setHttpTransport } from '@/platform/http_transport';
import { entryOf } from '../entry_of';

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

test('a retry of the staff of a home-service shop also loads the shop, which shows its services if it has no staff', async () => {
  services.put(AppLocationService, new AppLocationService());
  setHttpTransport(async () => ({ status: 500, text: '' }));
  const store = new StoreDetailController(entryOf({ tenantId: 7 }));
  store.onInit();
  await when(() => [store.shop, store.types, store.technicians].every(({ error }) => error !== ''));
  setHttpTransport(async () => ({ status: 200, text: '{"code":200,"data":[]}' }));
  await store.technicians.retry();
  await when(() => store.shop.value !== undefined && store.types.value !== undefined);
  expect(store.homeServiceShopTab).toBe(storeTabs.services);
});

test("到店团购 has the categories of the mall's tab for shops until it has its own", async () => {
  const own = { id: 3, name: '美食' };
  const later = { id: 4, name: '宠物' };
  const answers = [[], [own], [later]];
  setHttpTransport(async () => ({ status: 200, text: JSON.stringify({ code: 200, data: answers.shift() }) }));
  const channels = ['1, 2', '12', '2'].map((classIds, id) =>
    LocalMallChannelModel.fromJson({ id, classIds }),
  );
  const storeGroup = new StoreGroupBuyLogic(new Loaded(async () => [channels, channels]));
  await storeGroup.openCategories();
  expect(storeGroup.categories.value?.map(({ id }) => id)).toEqual([0, 2]);
  await storeGroup.openCategories();
  expect(storeGroup.categories.value).toMatchObject([own]);
  // As when the page of all categories loads them.
  await storeGroup.types.refresh();
  expect(storeGroup.categories.value).toMatchObject([later]);
});

test.each([
  [{ firstTypeId: null, classId: '7' }, false],
  [{ secondTypeId: 7 }, false],
  [{ classId: '0' }, true],
])('with %j, whether the page of a group-buying category shows all of them is %s', (args, showsAll) => {
  expect(new LocalMallGroupbuyCategoryController(entryOf(args)).isAllMode).toBe(showsAll);
});
