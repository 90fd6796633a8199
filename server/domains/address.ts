import { type MakeDomain, paged } from '../domain.ts';
import { addressesOf } from '../shared/addresses.ts';

/** Where residents have things delivered. */
export const address: MakeDomain = (world) => ({
  calls: {
    'GET visit/address/androidList': ({ query, resident }) => {
      const found = addressesOf(world).filter(
        ({ owner, isDefault }) => owner === resident && (query.default1 !== '1' || isDefault),
      );
      const rows = found.map((one) => ({
        ...one.more,
        id: one.id,
        userId: one.owner.id,
        nikename: one.name,
        tel: one.phone,
        address: one.place,
        houseCode: one.house,
        default1: one.isDefault ? 1 : 0,
      }));
      return paged(rows, query);
    },
  },
});
