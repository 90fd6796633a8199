import { observable } from 'mobx';
import type { Int64 } from '@/app/core/utils/json_value';
import type { AddressModel } from '@/app/data/models/address_model';

const known = observable.map<Int64, AddressModel>(undefined, { deep: false });

/** The latest version of every address that was loaded or saved. `of` returns it for an older copy of an address. */
export const latestAddresses = {
  note: (address: AddressModel) => known.set(address.id, address),
  of: <T extends AddressModel | null | undefined>(address: T) =>
    (address && known.get(address.id)) ?? address,
};
