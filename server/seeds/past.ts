import { encodeJson } from '../../src/app/core/utils/json_value.ts';
import { timeText } from '../domain.ts';
import { addressesOf, addressRow, addressText } from '../shared/addresses.ts';
import { catalogueOf } from '../shared/catalogue.ts';
import { type Account, book, type EntryKind } from '../shared/ledger.ts';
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
} from '../shared/orders.ts';
import { arrive } from '../shared/payments.ts';
import type { Resident, World } from '../world.ts';
import { spotAt } from './listings.ts';
import { places } from './places.ts';

const [xiaoman, zhou, chen, cheng] = ['13800138000', '13900139000', '13700137000', '13600136000'];
const hour = 3_600_000;

type Step = number | 'cancel' | 'refund' | 'settle';

/** How a paid order came to its state. */
const ways: Record<Business, Record<number, Step[]>> = {
  store: { 2: [], 3: [3], 5: [5], 6: ['cancel'], 7: [3, 7], 8: ['refund'] },
  service: {
    2: [],
    3: [11, 3],
    4: [4],
    8: [4, 'refund'],
    10: [11, 3, 10],
    11: [11],
    12: ['refund', 12],
    13: [4, 13],
  },
  group: {
    2: [],
    3: [3],
    4: [3, 4],
    5: [3, 4, 5],
    6: [3, 4, 'refund'],
    7: ['cancel'],
    8: [3, 4, 8],
    9: [3, 4, 8, 9],
  },
  gig: { 1: [], 2: [2], 3: [2, 3], 4: [2, 3, 4], 5: [2, 3, 4, 5, 'settle'], 9: ['cancel'] },
  secondHand: { 1: [], 2: [2], 3: [2, 3, 'settle'], 4: ['cancel'], 5: [5], 6: [5, 'refund'] },
};

/** Bought at shops: what, the state that the order is in, and how many days ago it was placed. */
const bought: [buyer: string, product: string, state: number, daysAgo: number][] = [
  [xiaoman, '招牌红烧牛肉面', 1, 0.1],
  [xiaoman, '现包鲜肉水饺 20只', 2, 1.2],
  [xiaoman, '每周一束', 2, 2.5],
  [xiaoman, '生日蛋糕', 3, 6],
  [xiaoman, '手作奶茶', 7, 9],
  [xiaoman, '鲜蔬鸡胸沙拉', 5, 12],
  [xiaoman, '营养便当', 6, 14],
  [xiaoman, '寿司拼盘', 8, 18],
  [xiaoman, '管道疏通 上门服务', 1, 0.2],
  [xiaoman, '家庭日常保洁', 2, 0.8],
  [xiaoman, '空调深度清洗', 11, 1.1],
  [xiaoman, '全屋擦玻璃', 3, 5],
  [xiaoman, '肩颈推拿', 4, 7],
  [xiaoman, '上门理发', 8, 16],
  [xiaoman, '水电检修套餐', 10, 23],
  [xiaoman, '同城小搬家', 12, 31],
  [xiaoman, '居家照护半天', 13, 36],
  [xiaoman, '奶油草莓 500克', 2, 0.3],
  [xiaoman, '散养土鸡蛋 三十枚', 3, 1],
  [xiaoman, '东北大米 十斤', 4, 1.6],
  [xiaoman, '涌泉蜜橘 五斤', 5, 8],
  [xiaoman, '水蜜桃 六只装', 6, 13],
  [xiaoman, '阳澄湖大闸蟹 四只', 7, 20],
  [xiaoman, '鲜活鲈鱼 一条', 8, 4],
  [zhou, '阳光玫瑰葡萄 一串', 4, 1.5],
  [zhou, '家用电子体温计', 2, 3],
  [zhou, '上门理发', 10, 11],
  [chen, '招牌红烧牛肉面', 7, 4],
  [chen, '本地青菜 三把', 3, 0.9],
];

/** Used things that changed hands. */
const handedOver: [
  string,
  string,
  title: string,
  picture: string,
  yuan: number,
  state: number,
  daysAgo: number,
][] = [
  [xiaoman, zhou, '手织羊毛披肩', 'goods/scarf', 68, 0, 0.2],
  [xiaoman, chen, '充电式手电钻', 'goods/hand-tools', 135, 1, 1.3],
  [xiaoman, cheng, '机械键盘，茶轴', 'goods/keyboard', 150, 2, 3],
  [xiaoman, zhou, '青花瓷盖碗', 'goods/tea', 45, 3, 10],
  [xiaoman, cheng, '桌面小风扇', 'rooms/study', 25, 4, 15],
  [xiaoman, chen, '折叠梯，四步', 'goods/ladder', 80, 5, 4],
  [xiaoman, cheng, '旧款单反相机', 'goods/camera', 560, 6, 22],
  [cheng, xiaoman, '编织收纳篮一对', 'goods/baskets', 30, 0, 0.1],
  [zhou, xiaoman, '多肉拼盘，带陶盆', 'goods/succulents', 36, 1, 0.7],
  [chen, xiaoman, '儿童滑板车', 'goods/scooter', 75, 2, 2.2],
  [zhou, xiaoman, '家用烤箱，32升', 'rooms/kitchen-navy', 160, 3, 12],
  [cheng, xiaoman, '烘焙模具一套', 'dishes/cake', 42, 5, 5],
  [chen, xiaoman, '户外野餐垫', 'activities/picnic', 28, 6, 19],
];

/** Odd jobs, by the title of the post. What is done was ordered eight days ago at least: the visit is on the next day. */
const hired: [employer: string, post: string, units: number, state: number, daysAgo: number][] = [
  [xiaoman, '水电维修，当天上门', 1, 0, 0.1],
  [xiaoman, '小学数学辅导', 2, 1, 0.5],
  [xiaoman, '帮忙接送孩子放学', 5, 2, 2],
  [xiaoman, '上门做一桌家常菜', 1, 3, 8],
  [xiaoman, '搬家搬货，带小货车', 1, 4, 9],
  [xiaoman, '水电维修，当天上门', 2, 5, 17],
  [xiaoman, '陪老人去医院', 1, 9, 21],
  [zhou, '周末手冲烘焙课，带孩子一起来', 1, 1, 0.4],
  [cheng, '周末手冲烘焙课，带孩子一起来', 2, 2, 1.4],
  [chen, '周末手冲烘焙课，带孩子一起来', 1, 3, 8],
  [zhou, '周末手冲烘焙课，带孩子一起来', 2, 5, 15],
  [zhou, '水电维修，当天上门', 1, 5, 26],
  [cheng, '周末手冲烘焙课，带孩子一起来', 1, 5, 10],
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

/** Lets the last two months happen: whatever was bought, sold and paid went through the same checks as today. */
export function playPast(world: World) {
  const events: { time: number; run: () => void }[] = [];
  const who = (phone: string) => world.byPhone(phone) as Resident;
  const on = (daysAgo: number, run: () => void) =>
    events.push({ time: Date.now() - daysAgo * 24 * hour, run });

  function order(business: Business, state: number, daysAgo: number, place: () => Order) {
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
    on(daysAgo, () => book(world, who(phone), account, amount, { kind, remark }));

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

/** Where and when, as orders for a visit have it. */
function meeting(world: World, { nickName, phone }: Resident) {
  const home = addressesOf(world).find(({ owner }) => owner.phone === phone);
  return {
    ...(home && { shippingAddress: encodeJson(addressRow(home)) }),
    contactName: home?.name ?? nickName,
    contactPhone: phone,
    serviceAddress: home ? addressText(home) : '澄屿花园',
    // Some time the next day when people are up.
    serviceTime: `${timeText(world.now() + 24 * hour).slice(0, 11)}${10 + (Math.floor(world.now() / hour) % 8)}:00:00`,
    remark: '',
  };
}

function paySomehow(world: World, order: Order) {
  const { payPassword: password } = order.buyer;
  const payment = payOrder(world, order, password && order.fen < 10_000 ? 'balance' : 'wechat', { password });
  arrive(world, payment);
}

function take(world: World, order: Order, step: Step) {
  if (step === 'cancel') cancelOrder(world, order, '行程有变');
  else if (step === 'refund') refundOrder(world, order, '与卖家协商一致');
  else if (step === 'settle') settleOrder(world, order);
  else moveOrder(world, order, [order.state], step);
}
