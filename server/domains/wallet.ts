import type { Int64, Json } from '../../src/app/core/utils/json_value.ts';
import { type Call, Envelope, type MakeDomain, paged, refuse, requireFields, timeText } from '../domain.ts';
import { addEntry, balanceOf, type Entry, entriesOf, fenOf, yuan } from '../shared/ledger.ts';
import { type Business, orderFor, payOrder } from '../shared/orders.ts';
import { decryptPayPassword } from '../shared/pay_password.ts';
import {
  alipayOrder,
  type Channel,
  channelOf,
  type Payment,
  pay,
  payAppOrder,
  wechatOrder,
  whenPaid,
} from '../shared/payments.ts';
import type { Resident, World } from '../world.ts';

const appTypes: Record<string, Channel> = { WXPAY: 'wechat', ALIPAY: 'alipay' };
const names = { balance: '账号支付', wechat: '微信', alipay: '支付宝' };
const day = 86_400_000;

interface Recharge {
  id: Int64;
  owner: Resident;
  fen: number;
  channel: Channel;
  /** What the card that this recharge buys can be used for. */
  scope: string;
}
const rechargesOf = (world: World): Recharge[] => world.part('recharges', () => []);

interface PayoutAccount {
  id: Int64;
  owner: Resident;
  appType: string;
  realName: string;
}
const payoutAccountsOf = (world: World): PayoutAccount[] =>
  world.part('payoutAccounts', () =>
    world.residents
      .filter(({ phone }) => phone === '13800138000')
      .map((owner) => ({ id: world.newId(), owner, appType: 'ALIPAY', realName: owner.nickName })),
  );

interface Card {
  cardNo: string;
  scope: string;
  paid: number;
  left: number;
  time: number;
}

/**
 * The cards that a resident has bought, one with each recharge, and what was booked on them, both newest first. Earnings
 * are spent first, then the oldest card.
 */
function cardsOf(world: World, owner: Resident) {
  const cards: Card[] = [];
  const ledger: Json[] = [];
  let earned = 0;
  const note = (type: string, { scope }: Card, amount: number, { id, remark, time }: Entry) =>
    ledger.push({ id, type, scope, amount, remark, createTime: timeText(time) });

  for (const entry of entriesOf(world, owner, 'balance')) {
    const { id, kind, about, amount, time } = entry;
    if (kind === 'RECHARGE') {
      const scope = rechargesOf(world).find((recharge) => recharge.id === about)?.scope ?? 'GENERAL';
      const card = { cardNo: `K${id}`, scope, paid: amount, left: amount, time };
      cards.push(card);
      note('RECHARGE', card, amount, entry);
      continue;
    }
    earned += amount;
    if (earned >= 0) continue;
    let due = -earned;
    earned = 0;
    for (const card of cards) {
      const part = Math.min(due, card.left);
      if (part === 0) continue;
      card.left -= part;
      due -= part;
      note('CONSUME', card, part, entry);
    }
  }
  return { cards: cards.reverse(), ledger: ledger.reverse() };
}

/** Payments and the wallet: balance, records, recharge, withdrawal and bound accounts. */
export const wallet: MakeDomain = (world) => {
  /** Pays an order at its own price. Refuses if the app has shown another one (`fen`). */
  function payFor(
    { resident }: Call,
    id: unknown,
    business: Business,
    fen: unknown,
    channel: unknown,
    secret?: unknown,
  ) {
    const order = orderFor(world, resident, id, 'buyer');
    if (order.business !== business) refuse('订单不存在');
    if (fen !== undefined && fen !== order.fen - order.points) refuse('订单金额已变更，请刷新后重试');
    const password = secret === undefined ? undefined : decryptPayPassword(world, secret);
    return payOrder(world, order, channelOf(channel), password);
  }

  const opener = (business: Business, channel: string) => (call: Call) => {
    requireFields(call.query, { texts: 'orderId money' });
    const { orderId, money } = call.query;
    const payment = payFor(call, orderId, business, fenOf(money), channel);
    return payAppOrder(payment);
  };

  const paymentOf = (payment: Payment) => ({
    payOrderNo: `P${payment.id}`,
    payStatus: payment.state === 'paid' ? 'SUCCESS' : 'PENDING',
    ...(payment.channel === 'wechat' && { channelPayload: wechatOrder(payment) }),
    ...(payment.channel === 'alipay' && { channelPayload: { orderString: alipayOrder(payment) } }),
  });

  whenPaid(world, 'recharge', ({ payer, fen, channel, about }) => {
    addEntry(world, payer, 'balance', fen, { kind: 'RECHARGE', remark: `${names[channel]}充值`, about });
  });

  const flow = ({ id, amount, left, kind, remark, about, time }: Entry) => ({
    id,
    transType: kind,
    direction: amount < 0 ? 'EXPENSE' : 'INCOME',
    amount: Math.abs(amount),
    amountYuan: yuan(Math.abs(amount)),
    balanceBefore: left - amount,
    balanceAfter: left,
    bizOrderId: about,
    remark,
    // Withdrawals count as under review for a day.
    status: kind === 'WITHDRAW' && time > world.now() - day ? 'PENDING_REVIEW' : 'COMPLETED',
    createTime: timeText(time),
  });

  const newest = (resident: Resident) => entriesOf(world, resident, 'balance').reverse();
  const earned = (resident: Resident) => newest(resident).filter(({ kind }) => kind === 'INCOME');

  return {
    calls: {
      'GET pay/wallet/balance': ({ resident }) => {
        const [fen, points] = [balanceOf(world, resident, 'balance'), balanceOf(world, resident, 'points')];
        return new Envelope({
          realNameAuth: payoutAccountsOf(world).some(({ owner }) => owner === resident),
          data: {
            availableBalance: fen,
            availableBalanceYuan: yuan(fen),
            loveBeanBalance: points,
            loveBeanBalanceYuan: yuan(points),
          },
        });
      },
      'GET pay/wallet/records/income/today': ({ resident }) => {
        const today = timeText(world.now()).slice(0, 10);
        const entries = earned(resident).filter(({ time }) => timeText(time).startsWith(today));
        const total = entries.reduce((sum, { amount }) => sum + amount, 0);
        return { totalIncome: total, totalIncomeYuan: yuan(total) };
      },
      'GET pay/wallet/records/balance-flow': ({ resident, query }) =>
        paged(newest(resident).map(flow), query),
      'GET pay/wallet/records/income': ({ resident, query }) =>
        paged(
          earned(resident).map(({ id, amount, remark, time }) => ({
            incomeNo: id,
            incomeTime: timeText(time),
            amount,
            description: remark,
          })),
          query,
        ),
      'GET pay/wallet/records/cards': ({ resident, query }) => {
        const cards = cardsOf(world, resident).cards.map(({ cardNo, scope, paid, left, time }) => ({
          cardNo,
          scope,
          paidAmount: paid,
          balance: left,
          status: left > 0 ? 'ACTIVE' : 'USED',
          expireAt: timeText(time + 3 * 365 * day).slice(0, 10),
          createTime: timeText(time),
        }));
        return cards.filter(({ status }) => !query.status || status === query.status);
      },
      'GET pay/wallet/records/card-ledger': ({ resident, query }) =>
        paged(cardsOf(world, resident).ledger, query),

      'POST pay/wallet/recharge': ({ resident: owner, body }) => {
        requireFields(body, { numbers: 'amount', texts: 'appType goodsName cardScope' });
        const { amount, appType, cardScope } = body;
        const channel = appTypes[String(appType)] ?? refuse('请选择充值方式');
        const tiers = [1, 5000, 10_000, 20_000, 50_000];
        if (!tiers.includes(Number(amount))) refuse('充值金额不正确');
        const id = world.newId();
        const recharge = { id, owner, fen: Number(amount), channel, scope: String(cardScope) };
        rechargesOf(world).push(recharge);
        const { fen } = recharge;
        const payment = pay(world, {
          payer: owner,
          purpose: 'recharge',
          about: id,
          subject: '购物卡充值',
          fen,
          channel,
        });
        const payInfo = JSON.stringify(payAppOrder(payment));
        return { orderId: id, amount: fen, status: 'PENDING', payInfo };
      },
      'POST pay/wallet/withdraw': ({ resident, body }) => {
        requireFields(body, { numbers: 'amount', texts: 'appType' });
        const { amount, appType } = body;
        const fen = Number(amount);
        if (!payoutAccountsOf(world).some((one) => one.owner === resident && one.appType === appType))
          refuse('请先绑定提现账户');
        if (!Number.isSafeInteger(fen) || fen < 100) refuse('提现金额最低1元');
        const channel = appTypes[String(appType)] as Channel;
        const { id } = addEntry(world, resident, 'balance', -fen, {
          kind: 'WITHDRAW',
          remark: `提现到${names[channel]}`,
        });
        return { orderId: id, amount: fen, feeAmount: 0, actualAmount: fen, status: 'PENDING_REVIEW' };
      },

      'GET pay/wallet/bindaccount': ({ resident, query }) =>
        payoutAccountsOf(world)
          .filter(({ owner, appType }) => owner === resident && (query.appType ?? appType) === appType)
          .map(({ id, appType, realName }) => ({ id, appType, realName, status: 'BOUND' })),
      'GET pay/wallet/bindaccount/alipay/mobile-auth': () =>
        'apiname=com.alipay.account.auth&app_id=2021000000000000&auth_type=AUTHACCOUNT&sign=standin',
      'POST pay/wallet/bindaccount/confirm': ({ resident: owner, body }) => {
        requireFields(body, { texts: 'appType authCode' });
        if (!body.authCode) refuse('授权码无效');
        const accounts = payoutAccountsOf(world);
        const known = accounts.find((one) => one.owner === owner && one.appType === 'ALIPAY');
        if (!known) accounts.push({ id: world.newId(), owner, appType: 'ALIPAY', realName: owner.nickName });
      },

      'POST visit/api/wechat/response/WXPaymentOrderService': opener('service', 'WX_APP'),
      'POST visit/api/aliPay/response/aliPayMallService': opener('service', 'ALIPAY_APP'),
      'POST shopping/api/wechat/response/WXPaymentOrderMall': opener('store', 'WX_APP'),
      'POST shopping/api/aliPay/response/aliPayMallOrder': opener('store', 'ALIPAY_APP'),
      'POST shopping/api/wechat/response/WXPaymentOrderServiceGroup': opener('group', 'WX_APP'),
      'POST shopping/api/aliPay/response/aliPayGroupMallOrder': opener('group', 'ALIPAY_APP'),
      'POST community/gigOrder/pay': (call) => {
        requireFields(call.body, { numbers: 'orderId', texts: 'bizCode payChannel payPassword?' });
        const { bizCode, orderId, payChannel, payPassword } = call.body;
        if (bizCode !== 'COMMUNITY_GIG') refuse('业务类型不正确');
        const payment = payFor(call, orderId, 'gig', undefined, payChannel, payPassword);
        return new Envelope({ data: paymentOf(payment), msg: '支付成功' });
      },
      'POST pay/pay/create': (call) => {
        requireFields(call.body, {
          numbers: 'amount',
          texts: 'bizCode bizOrderNo channel subject payPassword?',
        });
        const { bizCode, bizOrderNo, amount, channel, payPassword } = call.body;
        if (bizCode !== 'COMMUNITY_SECOND_HAND') refuse('业务类型不正确');
        return paymentOf(payFor(call, bizOrderNo, 'secondHand', amount, channel, payPassword));
      },
    },
  };
};
