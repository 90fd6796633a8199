import { asMap, type Json, JsonValue } from '../../src/app/core/utils/json_value.ts';
import { type Call, type MakeDomain, paged, refuse, requireFields } from '../domain.ts';
import { type Address, addressesOf, addressFor, addressRow } from '../shared/addresses.ts';
import type { Resident } from '../world.ts';

/** Fields that are kept and returned as the app sent them. */
const kept = 'province city district street poiName latitude longitude';

/** Where residents have things delivered. */
export const address: MakeDomain = (world) => {
  const own = (resident: Resident) => addressesOf(world).filter(({ owner }) => owner === resident);

  function setDefault(chosen: Address) {
    for (const one of own(chosen.owner)) one.isDefault = one === chosen;
  }

  function save({ body, resident: owner }: Call) {
    requireFields(body, {
      numbers: 'id sex userId default1 hasDefault',
      texts: `name nikename phone tel houseCode address ${kept}`,
    });
    const isNew = body.modify !== true;
    const text = (key: string) => String(body[key] ?? '').trim();
    const [name, phone, place, house] = [text('name'), text('phone'), text('address'), text('houseCode')];
    if (!name || !place || !house) refuse('请完善地址信息');
    if (!/^1[3-9]\d{9}$/.test(phone)) refuse('请输入正确的手机号');
    const more: Json = Object.fromEntries(`sex ${kept}`.split(' ').map((key) => [key, body[key]]));
    more.locationInfo = { ...asMap(body.locationInfo) };
    const saved = isNew
      ? { id: world.newId(), owner, isDefault: own(owner).length === 0 }
      : addressFor(world, owner, body.id);
    Object.assign(saved, { name, phone, place, house, more });
    if (isNew) addressesOf(world).push(saved as Address);
    if (JsonValue.intValue(body.default1) === 1) setDefault(saved as Address);
    else if (own(owner).length > 1) saved.isDefault = false;
  }

  return {
    calls: {
      'GET visit/address/androidList': ({ query, resident }) => {
        const found = own(resident).filter(({ isDefault }) => query.default1 !== '1' || isDefault);
        return paged(found.map(addressRow), query);
      },
      'POST visit/address': save,
      'DELETE visit/address/:id': ({ params, resident }) => {
        const all = addressesOf(world);
        const gone = addressFor(world, resident, params.id);
        all.splice(all.indexOf(gone), 1);
      },
      'GET visit/address/setDefaultAddress': ({ query, resident }) =>
        setDefault(addressFor(world, resident, query.id)),
    },
  };
};
