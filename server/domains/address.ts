import { Envelope, type MakeDomain } from '../domain.ts';
import { addresses as seeds } from '../seeds/addresses.ts';

/** Where residents have things delivered. */
export const address: MakeDomain = (world) => {
  const addresses = Object.entries(seeds).flatMap(([phone, rows], owner) =>
    rows.map(([name, tel, place], i) => ({
      id: 40_001 + owner * 100 + i,
      userId: world.byPhone(phone)?.id,
      nikename: name,
      tel,
      address: place,
      default1: i === 0 ? 1 : 0,
    })),
  );
  return {
    calls: {
      'GET visit/address/androidList': ({ query, resident }) => {
        const found = addresses.filter(
          ({ userId, default1 }) => userId === resident.id && (query.default1 !== '1' || default1 === 1),
        );
        return new Envelope({ rows: found.slice(0, Number(query.limit)), total: found.length });
      },
    },
  };
};
