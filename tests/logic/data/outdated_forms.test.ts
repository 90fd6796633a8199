import { beforeEach, expect, test, vi } from 'vitest';
import * as bars from '@/app/core/widgets/msg_snackbar';
import * as toasts from '@/app/core/widgets/toast';
import { AddressModel } from '@/app/data/models/address_model';
import type { ListingKind } from '@/app/data/models/my_listing';
import { getAddressList } from '@/app/data/providers/address';
import { getMyListings, updateListingPrice, updateListingShelf } from '@/app/data/providers/my_listings';
import { AddressInfoController } from '@/app/modules/address/controllers/address_info_controller';
import { MyPublishJobPriceController } from '@/app/modules/main_tab/controllers/my_publish_job_price_controller';
import { GroupSettingsController } from '@/app/modules/pet_manager/controllers/group_settings_controller';
import { PetManagerApi } from '@/app/modules/pet_manager/data/pet_manager_api';
import { ListingFormController } from '@/app/modules/square/release/controllers/listing_form_controller';
import { listingsOf } from '../../../server/shared/listings.ts';
import { entryOf } from '../entry_of.ts';
import { chen, server, signIn, withServer, xiaoman } from '../stand_in.ts';

withServer({ as: xiaoman });

beforeEach(() => {
  vi.spyOn(bars, 'msgSnackbar').mockImplementation(() => {});
  vi.spyOn(toasts, 'toast').mockImplementation(() => {});
});

async function openListing(kind: ListingKind, listingId: unknown) {
  const { rows } = await getMyListings(kind, true, '', 1, 50);
  const item = rows.find(({ id }) => id === listingId)?.source;
  return new ListingFormController(kind, entryOf({ item }));
}

/** One account on two phones: the second changes what the first has open in a form. */
test.each([
  ['secondHand', 'secondHand', 'brand', '小龙哈彼'],
  ['house', 'house', 'orientation', '南北'],
  ['job', 'gig', 'experience', '10年以上'],
] as const)(
  'saving an outdated form keeps the price, text and shelf state that another phone gave a %s',
  async (kind, stored, key, answer) => {
    const listing = listingsOf(server.world).find(({ kind, shelf }) => kind === stored && shelf === 'on');
    signIn(String(listing?.owner.phone));
    const open = () => openListing(kind, listing?.id);
    const [form, other] = [await open(), await open()];
    other.text.text = '只卖给本小区的邻居';
    await other.onRelease();
    await updateListingPrice(kind, listing?.id ?? 0, 12.5);
    await updateListingShelf(kind, listing?.id ?? 0, false);

    form.answer(key).text = answer;
    await form.onRelease();
    expect(listing).toMatchObject({
      text: '只卖给本小区的邻居',
      fen: 1250,
      shelf: 'off',
      more: { [key]: answer },
    });
  },
);

test('confirming an outdated price without choosing another sends nothing', async () => {
  const job = listingsOf(server.world).find(({ kind, shelf }) => kind === 'gig' && shelf === 'on');
  signIn(String(job?.owner.phone));
  const page = new MyPublishJobPriceController(entryOf({ kind: 'job', id: job?.id, price: 80 }));
  await page.confirm();
  expect(server.control.requestsTo('community/gigPost')).toEqual([]);
});

test('a restored form of an offer has its new price and the unsaved changes', async () => {
  const thing = listingsOf(server.world).find(({ kind, shelf }) => kind === 'secondHand' && shelf === 'on');
  signIn(String(thing?.owner.phone));
  const form = await openListing('secondHand', thing?.id);
  form.open();
  form.answer('brand').text = '小龙哈彼';
  await updateListingPrice('secondHand', thing?.id ?? 0, 12.5);
  const restored = await openListing('secondHand', thing?.id);
  restored.open();
  expect([restored.answer('brand').text, restored.answer('price').text]).toEqual(['小龙哈彼', '12.5']);
});

test('an address keeps corrections from another phone, except the house number when its street changes', async () => {
  const read = async () => (await getAddressList(100)).rows[0] as AddressModel;
  const open = async () => new AddressInfoController(entryOf(await read()));
  const [first, second, third] = [await open(), await open(), await open()];
  const { houseCode } = await read();
  second.texts.houseCode.text = '6幢1单元901';
  second.setIsDefault(false);
  await second.saveAddress();
  first.texts.phone.text = '13500135108';
  await first.saveAddress();
  const theirs = { phone: '13500135108', isDefault: false };
  expect(await read()).toMatchObject({ ...theirs, houseCode: '6幢1单元901' });

  third.addressInfo = AddressModel.with(third.addressInfo, { address: '文化路12号' });
  await third.saveAddress();
  expect(await read()).toMatchObject({ ...theirs, address: '文化路12号', houseCode });
});

test('a group keeps its new name when another phone changes its notice', async () => {
  const made = await PetManagerApi.createGroup('周末骑行', '戴好头盔', [server.world.byPhone(chen).id]);
  const id = String(made?.groupId);
  const open = async () => {
    const page = new GroupSettingsController(entryOf({ id, chat_id: id, name: '周末骑行' }));
    await page.members.open();
    return page;
  };
  const [first, second] = [await open(), await open()];
  second.form.name.text = '骑行队';
  await second.save();
  first.form.notice.text = '八点出发';
  await first.save();
  expect(await PetManagerApi.fetchGroupDetail(id)).toMatchObject({ name: '骑行队', notice: '八点出发' });
});
