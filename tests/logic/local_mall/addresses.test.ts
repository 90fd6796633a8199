import { expect, test, vi } from 'vitest';
import { nav } from '@/app/core/navigation/navigator';
import type { AddressModel } from '@/app/data/models/address_model';
import { addAddress, getAddressList } from '@/app/data/providers/address';
import { MallAddresses } from '@/app/modules/local_mall/controllers/mall_addresses';
import { server, signIn, withServer, xiaoman } from '../stand_in';

withServer();

test('a newly added address is selected, even if the list had not loaded before', async () => {
  signIn(xiaoman);
  const [before] = (await getAddressList(100)).rows;
  const addresses = new MallAddresses();
  vi.spyOn(nav, 'push').mockImplementation(async () => {
    await addAddress({ ...before, id: 0, isDefault: false, houseCode: '门卫室' } as never);
    return true as never;
  });
  await addresses.goAddConfirmAddress();
  expect(addresses.chosen?.houseCode).toBe('门卫室');
});

test('a deleted address leaves the list, even if that cannot be loaded again', async () => {
  signIn(xiaoman);
  const addresses = new MallAddresses();
  await addresses.book.open();
  const [first, ...others] = addresses.confirmAddresses;
  server.control.next('visit/address/androidList', { envelope: { code: 500 } });
  await addresses.deleteConfirmAddress(first as AddressModel);
  expect(addresses.confirmAddresses).toEqual(others);
});
