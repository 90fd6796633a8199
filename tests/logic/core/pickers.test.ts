import { expect, test } from 'vitest';
import { page } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { PagedList } from '@/app/core/utils/paged_list';
import { editAddress } from '@/app/core/widgets/select_address';
import { FriendSearch } from '@/app/core/widgets/select_person';
import { serviceDays, serviceTimes, slotsOf } from '@/app/core/widgets/select_timer';
import { AddressModel } from '@/app/data/models/address_model';
import { LocationInfoModel } from '@/app/data/models/location_info_model';
import { setHttpTransport } from '@/platform/http_transport';
import { time } from '../time.ts';

const View = () => null;

test('a service can be booked for the next seven days, also across the end of a month', () => {
  time.stop(new Date(2026, 0, 29, 23, 50));
  expect(serviceDays().map(({ week, date }) => `${week} ${date}`)).toEqual([
    '今天 1月29日',
    '明天 1月30日',
    '后天 1月31日',
    '周日 2月1日',
    '周一 2月2日',
    '周二 2月3日',
    '周三 2月4日',
  ]);
  expect([serviceTimes.length, ...serviceTimes.slice(0, 3), serviceTimes.at(-1)]).toEqual([
    21,
    '8:30',
    '9:00',
    '9:30',
    '18:30',
  ]);
});

test('a time that has passed today can only be booked on other days', () => {
  time.stop(new Date(2026, 0, 29, 9, 30));
  const first = (date: string) => slotsOf(date).find(({ taken }) => !taken)?.time;
  expect([first('1月29日'), first('1月30日')]).toEqual(['10:00', '8:30']);
});

test('friends are found by a part of their name or phone; blanks find everybody', async () => {
  const rows = [
    { id: 1, nickName: '周阿姨', friendPhone: 13900139000 },
    { id: 2, nickName: '阿泽138' },
    { nickName: null, friendPhone: '13800138000' },
  ];
  setHttpTransport(async () => ({ status: 200, text: JSON.stringify({ code: 200, data: rows }) }));
  const search = new FriendSearch();
  const found: Record<string, unknown> = {};
  for (const keyword of ['138', ' 阿姨 ', ' ', '没有']) {
    search.keyword.text = keyword;
    await search.run();
    found[keyword] = search.friends.items.map(({ id }) => id);
  }
  expect(found).toEqual({ '138': [2, undefined], ' 阿姨 ': [1], ' ': [1, 2, undefined], 没有: [] });
});

test('the address list reloads only after an address was saved', async () => {
  nav.stack = [];
  nav.setRoutes({
    '/test/home': async () => ({ default: page(View) }),
    '/address/info': async () => ({ default: page(View) }),
  });
  await nav.preload();
  nav.push('/test/home');
  let loads = 0;
  const addresses = new PagedList(async () => ({ rows: [AddressModel.fromJson({ id: ++loads })] }));
  await addresses.refresh();
  for (const result of [undefined, 'true', true]) {
    const edited = editAddress(addresses, addresses.items[0]);
    expect(nav.page?.args).toBe(addresses.items[0]);
    nav.pop(result);
    await edited;
  }
  expect(loads).toBe(2);
});

test.each([
  ['滨河路40号', '3号楼502', '滨河路40号3号楼502'],
  ['', ' ', '山东省威海市环翠区'],
])('an address %o with the house number %o reads %s', (address, houseCode, text) => {
  const names = { province: '山东省', city: '威海市', district: '环翠区' };
  expect(AddressModel.fromJson({ ...names, address, houseCode }).doorText).toBe(text);
});

test.each([
  ['海滨中路', '山东省威海市环翠区海滨中路幸福门'],
  ['环翠区海滨中路1号幸福门', '山东省威海市环翠区海滨中路1号幸福门'],
  ['山东省威海市环翠区海滨中路', '山东省威海市环翠区海滨中路'],
  ['', '山东省威海市环翠区新威路幸福门'],
])('a parcel to a place with the address %o finds its city and estate', (address, text) => {
  const names = {
    province: '山东省',
    city: '威海市',
    district: '环翠区',
    street: '新威路',
    poiName: '幸福门',
  };
  expect(new LocationInfoModel({ ...names, address }).postalAddress).toBe(text);
});
