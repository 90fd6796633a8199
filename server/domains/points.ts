import { type MakeDomain, paged, timeText } from '../domain.ts';
import { balanceOf, entriesOf, yuan } from '../shared/ledger.ts';

/** A resident's points and the records of them. */
export const points: MakeDomain = (world) => ({
  calls: {
    'GET points/points/accounts/me/summary': ({ resident }) => {
      const balance = balanceOf(world, resident, 'points');
      return { balance, balanceYuan: Number(yuan(balance)) };
    },
    'GET points/points/accounts/me/records': ({ resident, query }) => {
      const records = entriesOf(world, resident, 'points')
        .reverse()
        .map(({ id, kind, amount, remark, about, time }) => ({
          id,
          bizType: kind,
          direction: amount < 0 ? 'DEBIT' : 'CREDIT',
          amountUnits: Math.abs(amount),
          amountYuan: yuan(Math.abs(amount)),
          remark,
          bizId: about,
          occurredAt: timeText(time),
        }));
      return paged(
        records.filter(({ direction }) => !query.direction || direction === query.direction),
        query,
      );
    },
  },
});
