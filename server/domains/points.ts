import type { MakeDomain } from '../domain.ts';
import { held, yuan } from '../shared/ledger.ts';

/** Points: how many, and what for. */
export const points: MakeDomain = (world) => ({
  calls: {
    'GET points/points/accounts/me/summary': ({ resident }) => {
      const balance = held(world, resident, 'points');
      return { balance, balanceYuan: Number(yuan(balance)) };
    },
  },
});
