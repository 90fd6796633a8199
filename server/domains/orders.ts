import type { Int64, Json } from '../../src/app/core/utils/json_value.ts';
import { byId, type Call, type MakeDomain, paged, refuse, requireFields, timeText } from '../domain.ts';
import { catalogueOf, shopOf } from '../shared/catalogue.ts';
import { yuan } from '../shared/ledger.ts';
import { offersOf } from '../shared/offers.ts';
import {
  cancelOrder,
  moveOrder,
  type Order,
  orderFor,
  ordersOf,
  reachedAt,
  refundOrder,
  states,
} from '../shared/orders.ts';
import { reviewsOf } from '../shared/reviews.ts';
import type { Resident } from '../world.ts';

type Trade = 'store' | 'service';

const { store, service } = states;

/** The states that the tabs over the lists show, by the tab's `flag`. */
const flags: Record<Trade, Record<string, number[]>> = {
  store: { 1: [store.unpaid], 2: [store.paid], 3: [store.used], 8: [store.refunded] },
  service: {
    1: [service.unpaid],
    2: [service.paid, service.accepted],
    3: [service.used],
    8: [service.refunding, service.refunded, service.refundRefused],
  },
};

const refundReasons = ['买多了/买错了', '计划有变，没时间消费', '预约不上', '与商家协商一致退款', '其他原因'];
const validity = 90 * 86_400_000;

/** States in which the shop has to agree to a refund. */
const refundNeedsShop = [service.accepted, service.refundRefused, service.gift];

/** A payment at the counter is complete once it is paid: there is nothing left to use. */
const stateOf = ({ more, state }: Order) =>
  more.atCounter && state === store.paid ? store.paidAtCounter : state;

const placedAt = ({ history }: Order) => history[0]?.time ?? 0;

/** The orders that residents placed at shops and for services at home: lists, details, refunds and comments. */
export const orders: MakeDomain = (world) => {
  const start = world.now();

  /** Acts for the shops: accepts bookings and refunds after a minute. Leaves the seeded orders as they are. */
  function letShopsWork() {
    const minute = 60_000;
    for (const order of ordersOf(world)) {
      const { business, state, history } = order;
      const since = history.at(-1)?.time ?? 0;
      if (business !== 'service' || since < start || since > world.now() - minute) continue;
      if (state === service.paid) moveOrder(world, order, [service.paid], service.accepted, '商家已接单');
      if (state === service.refunding) refundOrder(world, order, '商家同意退款');
    }
  }

  function row(order: Order): Json {
    const { id, no, business, itemId, shopId, title, picture, count, fen, points, more } = order;
    const shop = shopOf(world, shopId);
    const last = order.history.at(-1);
    return {
      id,
      orderCode: no,
      orderNum: String(count),
      orderMoney: (fen - points) / 100,
      orderStatus: String(stateOf(order)),
      productId: more.atCounter ? 0 : itemId,
      productName: title,
      picture: world.file(picture),
      tenantId: shop.id,
      shopName: shop.name,
      tenantPhone: shop.phone,
      address: shop.place.address,
      memberName: order.buyer.nickName,
      memberPhone: order.buyer.phone,
      createTime: timeText(placedAt(order)),
      updateTime: last ? timeText(last.time) : '',
      memberAddress: more.serviceAddress,
      addressName: more.contactName,
      addressPhone: more.contactPhone,
      remark: more.remark,
      refundList: more.refundReason ? [{ id: '1', name: more.refundReason }] : [],
      ...(business === 'store' ? storeFields(order) : serviceFields(order)),
    };
  }

  function storeFields(order: Order): Json {
    const { itemId, shopId, title, spec, count, fen, codes, more } = order;
    const [opens, closes] = shopOf(world, shopId).hours.split('-');
    const product = byId(catalogueOf(world).products, itemId);
    return {
      orderType: 1,
      specName: '',
      loveBean: more.atCounter ? 0 : Math.floor(fen / 100),
      hxCodeList: codes,
      validTime: more.atCounter ? '' : timeText(placedAt(order) + validity).slice(0, 10),
      startTime: opens,
      endTime: closes,
      useTime: reachedAt(order, store.used),
      hasAddress: product?.category.name === '鲜花绿植' ? 1 : 0,
      sonList: more.atCounter
        ? []
        : [{ sonName: `${title} ${spec}`, sonNum: count, sonPrice: yuan(fen / count) }],
    };
  }

  function serviceFields({ itemId, spec, state, more }: Order): Json {
    const offer = offersOf(world).find(
      ({ product, worker }) => product.id === itemId && (!more.employeesId || worker.id === more.employeesId),
    );
    return {
      orderType: 7,
      specName: spec,
      deliveryTime: more.serviceTime,
      serTenantEmployeeId: offer?.id,
      employeeId: more.employeesId ?? offer?.worker.id,
      employeeName: more.employeesName ?? offer?.worker.name,
      serverRefund: '10',
      memo: state === service.declined ? '当天约满，暂时无法上门' : '',
      rejectRefundContent: state === service.refundRefused ? '服务已完成，不符合退款条件' : '',
    };
  }

  const find = ({ query, params, resident }: Call, business: Trade, { orderId }: Json = query) => {
    letShopsWork();
    const order = orderFor(world, resident, params.id ?? orderId, 'buyer');
    return order.business === business && !order.more.isDeleted ? order : refuse('订单不存在');
  };

  const list =
    (business: Trade) =>
    ({ query, resident }: Call) => {
      requireFields(query, { texts: 'flag limit page' });
      letShopsWork();
      const states = flags[business][query.flag as string];
      const mine = ordersOf(world).filter(
        (one) =>
          one.business === business &&
          one.buyer === resident &&
          !one.more.isDeleted &&
          (!states || states.includes(stateOf(one))),
      );
      return paged(mine.map(row), query);
    };

  const cancelUnpaid = (business: Trade) => (call: Call) => {
    const order = find(call, business);
    if (order.state !== states[business].unpaid) refuse('订单已支付或已失效');
    cancelOrder(world, order);
  };

  const remove = (business: Trade) => (call: Call) => {
    const order = find(call, business);
    const open = {
      store: [store.unpaid, store.paid],
      service: [service.unpaid, service.paid, service.refunding, ...refundNeedsShop],
    };
    if (open[business].includes(order.state)) refuse('该订单无法删除');
    order.more.isDeleted = true;
  };

  /** Adds a review of what the resident has bought and used. */
  function review(
    order: Order,
    by: Resident,
    said: { stars: unknown; text: unknown; labels?: unknown; pictures: string[]; isAnonymous: boolean },
  ) {
    const { product, worker } = offersOf(world).find(
      (one) => one.product.id === order.itemId && one.worker.id === order.more.employeesId,
    ) ?? { product: byId(catalogueOf(world).products, order.itemId), worker: undefined };
    const stars = Number(said.stars);
    if (!(stars >= 1 && stars <= 5)) refuse('请选择评分');
    const { used, reviewed } = states[order.business as Trade];
    moveOrder(world, order, [used], reviewed);
    if (!product) return;
    const pictures = said.pictures.map((url) => url.replace(/^.*\/files\//, ''));
    const { isAnonymous } = said;
    const id: Int64 = world.newId();
    reviewsOf(world).unshift({
      id,
      by,
      product,
      worker,
      stars,
      text: String(said.text),
      labels: String(said.labels ?? ''),
      pictures,
      reply: '',
      isAnonymous,
      time: world.now(),
    });
  }

  return {
    calls: {
      'GET shopping/api/mall/order/getOrderList': list('store'),
      'GET visit/app/ser/order/getOrderList': list('service'),
      'POST shopping/api/mall/order/getOrderById': (call) => row(find(call, 'store')),
      'POST visit/app/ser/order/getOrderById': (call) => row(find(call, 'service')),
      'GET shopping/api/mall/order/getCodeByOrderId': (call) => row(find(call, 'store')),

      'POST shopping/api/mall/order/orderNotPayNo': cancelUnpaid('store'),
      'POST visit/app/ser/order/orderNotPayNo': cancelUnpaid('service'),
      'GET shopping/api/mall/order/deleteOrder': remove('store'),
      'DELETE visit/order/:id': remove('service'),

      'GET shopping/api/order/refund/getList': () => refundReasons.map((name, i) => ({ id: i + 1, name })),
      'POST shopping/api/mall/order/confirmApplyRefund': (call) => {
        const order = find(call, 'store');
        const reason = refundReasons[Number(call.query.ids) - 1] ?? refuse('请选择退款原因');
        if (stateOf(order) !== store.paid) refuse('当前订单不可退款');
        refundOrder(world, order, reason);
        order.more.refundReason = reason;
        order.codes = [];
      },

      'GET visit/app/ser/order/getRefundMoney': (call) => {
        const { fen, points } = find(call, 'service');
        return { refundMoney: yuan(fen - points) };
      },
      'POST visit/serRefund/addRefund': (call) => {
        const order = find(call, 'service', call.body);
        const { refundContent, refundMoney, phone, pathList } = call.body;
        requireFields(call.body, {
          numbers: 'orderId orderStatus refundMoney refundType',
          texts: 'phone refundContent',
        });
        if (Math.round(Number(refundMoney) * 100) !== order.fen - order.points)
          refuse('退款金额已变更，请重新获取');
        Object.assign(order.more, {
          refundReason: refundContent,
          refundPhone: phone,
          refundPictures: pathList,
        });
        // The shop hasn't accepted the booking yet, so the money goes back at once.
        if (order.state === service.paid) return refundOrder(world, order, String(refundContent));
        order.more.stateBefore = order.state;
        return moveOrder(world, order, refundNeedsShop, service.refunding, String(refundContent));
      },
      'POST visit/serRefund/cancelRefundForUser': (call) => {
        const order = find(call, 'service');
        const before = Number(order.more.stateBefore ?? service.accepted);
        moveOrder(world, order, [service.refunding], before, '已取消退款申请');
      },
      'POST visit/app/ser/order/confirmOrderUse': (call) =>
        moveOrder(world, find(call, 'service'), [service.accepted], service.used),

      'POST shopping/api/order/comments/addComments': (call) => {
        const { commentsZ: stars, commentsContent: text, commentsImgList = [], isAnonymity } = call.body;
        requireFields(call.body, {
          numbers: 'commentsZ commentsF commentsH commentsK',
          texts: 'orderId productId commentsContent isAnonymity commentsLabel',
        });
        const pictures = (commentsImgList as Json[]).map(({ url }) => String(url));
        review(find(call, 'store', call.body), call.resident, {
          stars,
          text,
          labels: call.body.commentsLabel,
          pictures,
          isAnonymous: isAnonymity === '1',
        });
      },
      'POST visit/api/ser/productComments/addCommentForUser': (call) => {
        const { commentsStar: stars, commentsContent: text, fileList = [], hasAnonymity } = call.body;
        requireFields(call.body, {
          numbers: 'orderId productId tenantId employeeId specId orderNum commentsStar hasAnonymity hasImg',
          texts: 'commentsContent',
        });
        const pictures = fileList as string[];
        review(find(call, 'service', call.body), call.resident, {
          stars,
          text,
          pictures,
          isAnonymous: hasAnonymity === 1,
        });
      },
    },
  };
};
