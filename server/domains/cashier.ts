import { type MakeDomain, open, refuse } from '../domain.ts';
import { arrive, paymentsOf } from '../shared/payments.ts';

/** Stands for the servers of WeChat Pay and Alipay, which tell ours that somebody has paid. */
export const cashier: MakeDomain = (world) => ({
  calls: {
    'POST cashier/paid': open(({ query }) => {
      const payment = paymentsOf(world).all.find(({ id }) => `wx${id}` === query.payment);
      arrive(world, payment ?? refuse('支付单不存在'));
    }),
  },
});
