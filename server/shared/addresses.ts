import type { Int64, Json } from '../../src/app/core/utils/json_value.ts';
import { byId, refuse } from '../domain.ts';
import { addresses as seeds } from '../seeds/addresses.ts';
import { type Place, places } from '../seeds/places.ts';
import type { Resident, World } from '../world.ts';

export interface Address {
  id: Int64;
  owner: Resident;
  name: string;
  phone: string;
  /** `place` is the place on the map, `house` what the resident typed: building, unit, room. */
  place: string;
  house: string;
  isDefault: boolean;
  /** Coordinates, district and so on, as the app names them. */
  more: Json;
}

export const addressesOf = (world: World): Address[] =>
  world.part('addresses', () =>
    Object.entries(seeds).flatMap(([phone, rows]) =>
      rows.map(([name, tel, sex, where, house], i) => {
        const spot = places.find((one) => one.name === where) as Place;
        const { province, city, district } = spot.area;
        return {
          id: world.newId(),
          owner: world.byPhone(phone),
          name,
          phone: tel,
          place: `${city}${district}${spot.address}${where}`,
          house,
          isDefault: i === 0,
          more: {
            sex: sex === '先生' ? 1 : 2,
            province,
            city,
            district,
            poiName: where,
            latitude: spot.latitude,
            longitude: spot.longitude,
          },
        };
      }),
    ),
  );

/** An address as the app gets it, and as it sends it with an order for a used thing. */
export const addressRow = (one: Address): Json => ({
  ...one.more,
  id: one.id,
  userId: one.owner.id,
  nikename: one.name,
  tel: one.phone,
  address: one.place,
  houseCode: one.house,
  default1: one.isDefault ? 1 : 0,
});

export const addressText = ({ place, house }: Address) => `${place}${house}`;

/** Finds one of the owner's addresses. Refuses the ids of all others. */
export const addressFor = (world: World, owner: Resident, id: unknown): Address => {
  const own = addressesOf(world).filter((address) => address.owner === owner);
  return byId(own, id) ?? refuse('收货地址不存在');
};
