import type { Call, MakeDomain } from '../domain.ts';
import { refuse } from '../domain.ts';
import { type Business, cancelOrder, orderFor } from '../shared/orders.ts';

/** The orders that residents placed: lists, details, refunds and comments. */
export const orders: MakeDomain = (world) => {
  const cancelUnpaid =
    (business: Business) =>
    ({ query, resident }: Call) => {
      const order = orderFor(world, resident, query.orderId, 'buyer');
      if (order.business !== business) refuse('订单不存在');
      if (order.state !== 1) refuse('订单已支付或已失效');
      cancelOrder(world, order);
    };
  return {
    calls: {
      'POST shopping/api/mall/order/orderNotPayNo': cancelUnpaid('store'),
      'POST visit/app/ser/order/orderNotPayNo': cancelUnpaid('service'),
      'GET shopping/api/mall/order/getCodeByOrderId': ({ query, resident }) => {
        const { id, codes, title, no } = orderFor(world, resident, query.orderId, 'buyer');
        return { id, orderCode: no, productName: title, hxCodeList: codes };
      },
    },
  };
};
