import { encodeJson } from '../../src/app/core/utils/json_value.ts';
import { timeText } from '../domain.ts';
import { addressesOf, addressRow, addressText } from '../shared/addresses.ts';
import { catalogueOf } from '../shared/catalogue.ts';
import { type Account, addEntry, type EntryKind } from '../shared/ledger.ts';
import { type Listing, listingsOf, publish } from '../shared/listings.ts';
import {
  type Business,
  cancelOrder,
  moveOrder,
  type Order,
  payOrder,
  placeOrder,
  refundOrder,
  settleOrder,
  states,
} from '../shared/orders.ts';
import { confirmPayment } from '../shared/payments.ts';
import type { Resident, World } from '../world.ts';
import { spotAt } from './listings.ts';
import { places } from './places.ts';

const [xiaoman, zhou, chen, cheng] = ['13800138000', '13900139000', '13700137000', '13600136000'];
const hour = 3_600_000;

type State = { [Kind in Business]: keyof (typeof states)[Kind] }[Business];
type Step = State | 'cancel' | 'refund' | 'settle';

/** The steps that lead a paid order to each state. */
const ways: Record<Business, { [Key in State]?: Step[] }> = {
  store: {
    paid: [],
    used: ['used'],
    paidAtCounter: ['paidAtCounter'],
    cancelled: ['cancel'],
    reviewed: ['used', 'reviewed'],
    refunded: ['refund'],
  },
  service: {
    paid: [],
    used: ['accepted', 'used'],
    refunding: ['refunding'],
    refunded: ['refunding', 'refund'],
    reviewed: ['accepted', 'used', 'reviewed'],
    accepted: ['accepted'],
    declined: ['refund', 'declined'],
    refundRefused: ['refunding', 'refundRefused'],
  },
  group: {
    paid: [],
    shipped: ['shipped'],
    arrived: ['shipped', 'arrived'],
    pickedUp: ['shipped', 'arrived', 'pickedUp'],
    refunded: ['shipped', 'arrived', 'refund'],
    cancelled: ['cancel'],
    afterSales: ['shipped', 'arrived', 'afterSales'],
    appealed: ['shipped', 'arrived', 'afterSales', 'appealed'],
  },
  gig: {
    paid: [],
    accepted: ['accepted'],
    finished: ['accepted', 'finished'],
    confirmed: ['accepted', 'finished', 'confirmed'],
    settled: ['accepted', 'finished', 'confirmed', 'settled', 'settle'],
    cancelled: ['cancel'],
  },
  secondHand: {
    paid: [],
    shipped: ['shipped'],
    received: ['shipped', 'received', 'settle'],
    cancelled: ['cancel'],
    refunding: ['refunding'],
    refunded: ['refunding', 'refund'],
  },
};

/** Bought at shops: what, the state that the order is in, and how many days ago it was placed. */
const bought: [buyer: string, product: string, state: State, daysAgo: number][] = [
  [xiaoman, '招牌红烧牛肉面', 'unpaid', 0.1],
  [xiaoman, '现包鲜肉水饺 20只', 'paid', 1.2],
  [xiaoman, '每周一束', 'paid', 2.5],
  [xiaoman, '生日蛋糕', 'used', 6],
  [xiaoman, '手作奶茶', 'reviewed', 9],
  [xiaoman, '鲜蔬鸡胸沙拉', 'paidAtCounter', 12],
  [xiaoman, '营养便当', 'cancelled', 14],
  [xiaoman, '寿司拼盘', 'refunded', 18],
  [xiaoman, '管道疏通 上门服务', 'unpaid', 0.2],
  [xiaoman, '家庭日常保洁', 'paid', 0.8],
  [xiaoman, '空调深度清洗', 'accepted', 1.1],
  [xiaoman, '全屋擦玻璃', 'used', 5],
  [xiaoman, '肩颈推拿', 'refunding', 7],
  [xiaoman, '上门理发', 'refunded', 16],
  [xiaoman, '水电检修套餐', 'reviewed', 23],
  [xiaoman, '同城小搬家', 'declined', 31],
  [xiaoman, '居家照护半天', 'refundRefused', 36],
  [xiaoman, '奶油草莓 500克', 'paid', 0.3],
  [xiaoman, '散养土鸡蛋 三十枚', 'shipped', 1],
  [xiaoman, '东北大米 十斤', 'arrived', 1.6],
  [xiaoman, '涌泉蜜橘 五斤', 'pickedUp', 8],
  [xiaoman, '水蜜桃 六只装', 'refunded', 13],
  [xiaoman, '阳澄湖大闸蟹 四只', 'cancelled', 20],
  [xiaoman, '鲜活鲈鱼 一条', 'afterSales', 4],
  [zhou, '阳光玫瑰葡萄 一串', 'arrived', 1.5],
  [zhou, '家用电子体温计', 'paid', 3],
  [zhou, '上门理发', 'reviewed', 11],
  [chen, '招牌红烧牛肉面', 'reviewed', 4],
  [chen, '本地青菜 三把', 'shipped', 0.9],
];

/** Orders for used things: the buyer, the seller and the thing. */
const handedOver: [
  string,
  string,
  title: string,
  picture: string,
  yuan: number,
  state: State,
  daysAgo: number,
][] = [
  [xiaoman, zhou, '手织羊毛披肩', 'goods/scarf', 68, 'unpaid', 0.2],
  [xiaoman, chen, '充电式手电钻', 'goods/hand-tools', 135, 'paid', 1.3],
  [xiaoman, cheng, '机械键盘，茶轴', 'goods/keyboard', 150, 'shipped', 3],
  [xiaoman, zhou, '青花瓷盖碗', 'goods/tea', 45, 'received', 10],
  [xiaoman, cheng, '桌面小风扇', 'rooms/study', 25, 'cancelled', 15],
  [xiaoman, chen, '折叠梯，四步', 'goods/ladder', 80, 'refunding', 4],
  [xiaoman, cheng, '旧款单反相机', 'goods/camera', 560, 'refunded', 22],
  [cheng, xiaoman, '编织收纳篮一对', 'goods/baskets', 30, 'unpaid', 0.1],
  [zhou, xiaoman, '多肉拼盘，带陶盆', 'goods/succulents', 36, 'paid', 0.7],
  [chen, xiaoman, '儿童滑板车', 'goods/scooter', 75, 'shipped', 2.2],
  [zhou, xiaoman, '家用烤箱，32升', 'rooms/kitchen-navy', 160, 'received', 12],
  [cheng, xiaoman, '烘焙模具一套', 'dishes/cake', 42, 'refunding', 5],
  [chen, xiaoman, '户外野餐垫', 'activities/picnic', 28, 'refunded', 19],
];

/**
 * Orders for odd jobs, by the title of the post. Finished ones are at least eight days old, so that the work ends after
 * the visit, which is a day after the order.
 */
const hired: [employer: string, post: string, units: number, state: State, daysAgo: number][] = [
  [xiaoman, '水电维修，当天上门', 1, 'unpaid', 0.1],
  [xiaoman, '小学数学辅导', 2, 'paid', 0.5],
  [xiaoman, '帮忙接送孩子放学', 5, 'accepted', 2],
  [xiaoman, '上门做一桌家常菜', 1, 'finished', 8],
  [xiaoman, '搬家搬货，带小货车', 1, 'confirmed', 9],
  [xiaoman, '水电维修，当天上门', 2, 'settled', 17],
  [xiaoman, '陪老人去医院', 1, 'cancelled', 21],
  [zhou, '周末手冲烘焙课，带孩子一起来', 1, 'paid', 0.4],
  [cheng, '周末手冲烘焙课，带孩子一起来', 2, 'accepted', 1.4],
  [chen, '周末手冲烘焙课，带孩子一起来', 1, 'finished', 8],
  [zhou, '周末手冲烘焙课，带孩子一起来', 2, 'settled', 15],
  [zhou, '水电维修，当天上门', 1, 'settled', 26],
  [cheng, '周末手冲烘焙课，带孩子一起来', 1, 'settled', 10],
];

const booked: [phone: string, Account, amount: number, EntryKind, remark: string, daysAgo: number][] = [
  [xiaoman, 'balance', 80_000, 'RECHARGE', '微信充值', 60],
  [xiaoman, 'balance', 50_000, 'RECHARGE', '支付宝充值', 18.5],
  [xiaoman, 'balance', -20_000, 'WITHDRAW', '提现到支付宝', 2.4],
  [xiaoman, 'points', 5000, 'POOL_DRAW', '奖池开奖', 40],
  [xiaoman, 'points', 600, 'TASK_REWARD', '完善健康档案', 33],
  [xiaoman, 'points', 1880, 'POOL_DRAW', '奖池开奖', 11],
  [xiaoman, 'points', 100, 'TASK_REWARD', '连续打卡七天', 3],
  [xiaoman, 'points', -500, 'POINTS_PAY_DEDUCT', '物业费抵扣', 28],
  [zhou, 'balance', 30_000, 'RECHARGE', '微信充值', 50],
  [zhou, 'points', 1200, 'TASK_REWARD', '太极晨练领队', 12],
  [chen, 'balance', 10_000, 'RECHARGE', '微信充值', 45],
  [chen, 'points', 300, 'TASK_REWARD', '帮助邻居', 8],
];

/** Creates the orders and payments of the last two months. They go through the same checks as new ones. */
export function seedPastOrders(world: World) {
  const events: { time: number; run: () => void }[] = [];
  const who = (phone: string) => world.byPhone(phone);
  const on = (daysAgo: number, run: () => void) =>
    events.push({ time: Date.now() - daysAgo * 24 * hour, run });

  function order(business: Business, state: State, daysAgo: number, place: () => Order) {
    let order: Order;
    on(daysAgo, () => {
      order = place();
    });
    const way = ways[business][state];
    if (!way) return;
    on(daysAgo * 0.98, () => paySomehow(world, order));
    way.forEach((step, i) => {
      on(daysAgo * (0.9 - i * 0.12), () => take(world, order, step));
    });
  }

  for (const [phone, account, amount, kind, remark, daysAgo] of booked)
    on(daysAgo, () => addEntry(world, who(phone), account, amount, { kind, remark }));

  for (const [phone, name, state, daysAgo] of bought) {
    const product = catalogueOf(world).products.find((one) => one.name === name);
    if (!product) throw new Error(`no shop sells ${name}`);
    const { trade: business, shop, specs, id: itemId } = product;
    order(business, state, daysAgo, () =>
      placeOrder(world, {
        business,
        buyer: who(phone),
        itemId,
        shopId: shop.id,
        title: name,
        picture: product.pictures[0] as string,
        spec: specs[0].name,
        fen: specs[0].fen,
        more: meeting(world, who(phone)),
      }),
    );
  }

  for (const [buyer, seller, title, picture, yuan, state, daysAgo] of handedOver) {
    let thing: Listing;
    on(daysAgo + 1, () => {
      const place = spotAt(places[0] as (typeof places)[0]);
      const more = {
        originalPrice: yuan * 3,
        categoryName: '家居日用',
        conditionDescription: '轻微使用痕迹',
        tradeMode: 1,
        shippingMethods: '包邮',
      };
      const pictures = [`${picture}.webp`];
      thing = publish(world, who(seller), {
        kind: 'secondHand',
        title,
        text: title,
        pictures,
        place,
        fen: yuan * 100,
        more,
      });
    });
    order('secondHand', state, daysAgo, () => bookListing(world, who(buyer), thing));
  }

  for (const [employer, title, units, state, daysAgo] of hired) {
    order('gig', state, daysAgo, () => {
      const post = listingsOf(world).find((one) => one.title === title) as Listing;
      return bookListing(world, who(employer), post, units);
    });
  }

  events.sort((a, b) => a.time - b.time);
  for (const { time, run } of events) world.at(time, run);
  listingsOf(world).sort((a, b) => b.time - a.time);
}

const bookListing = (world: World, buyer: Resident, listing: Listing, count = 1) =>
  placeOrder(world, {
    business: listing.kind === 'gig' ? 'gig' : 'secondHand',
    buyer,
    seller: listing.owner,
    itemId: listing.id,
    title: listing.title,
    picture: listing.pictures[0] as string,
    spec: String(listing.more.priceUnit ?? ''),
    count,
    fen: listing.fen * count,
    more: { ...meeting(world, buyer), originalPrice: listing.more.originalPrice },
  });

/** The contact, address and time of an order. */
function meeting(world: World, { nickName, phone }: Resident) {
  const home = addressesOf(world).find(({ owner }) => owner.phone === phone);
  return {
    ...(home && { shippingAddress: encodeJson(addressRow(home)) }),
    contactName: home?.name ?? nickName,
    contactPhone: phone,
    serviceAddress: home ? addressText(home) : '澄屿花园',
    // On the next day, between 10:00 and 17:00.
    serviceTime: `${timeText(world.now() + 24 * hour).slice(0, 11)}${10 + (Math.floor(world.now() / hour) % 8)}:00:00`,
    remark: '',
  };
}

function paySomehow(world: World, order: Order) {
  const { payPassword: password } = order.buyer;
  const payment = payOrder(world, order, password && order.fen < 10_000 ? 'balance' : 'wechat', password);
  confirmPayment(world, payment);
}

function take(world: World, order: Order, step: Step) {
  if (step === 'cancel') cancelOrder(world, order, '行程有变');
  else if (step === 'refund') refundOrder(world, order, '与卖家协商一致');
  else if (step === 'settle') settleOrder(world, order);
  else
    moveOrder(
      world,
      order,
      [order.state],
      (states[order.business] as Record<string, number>)[step] as number,
    );
}
