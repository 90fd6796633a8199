import type {
  Banner,
  Catalogue,
  Category,
  PickupPoint,
  Product,
  Shop,
  Spec,
  Trade,
  Worker,
} from '../shared/catalogue.ts';
import type { World } from '../world.ts';
import { nearby } from './places.ts';
import { chance } from './residents.ts';
import { type Goods, shops as shopRows } from './shops.ts';

/** Subcategories have pictures of their own, so that residents find them at a glance. */
const categoryRows: Record<
  Trade,
  [name: string, picture: string, children?: [name: string, picture: string][]][]
> = {
  store: [
    [
      '美食',
      'food',
      [
        ['面食', 'food'],
        ['家常菜', 'home-cooking'],
        ['轻食', 'light-meals'],
      ],
    ],
    [
      '甜点饮品',
      'cakes',
      [
        ['蛋糕甜点', 'desserts'],
        ['饮品', 'drinks'],
      ],
    ],
    ['超市便利', 'daily'],
    ['送药上门', 'pharmacy'],
    ['鲜花绿植', 'flowers'],
    ['宠物', 'pets'],
    ['运动', 'sports'],
  ],
  service: [
    ['上门按摩', 'massage', [['推拿', 'massage']]],
    [
      '房屋维修',
      'repair',
      [
        ['管道疏通', 'plumbing'],
        ['水电维修', 'electrics'],
      ],
    ],
    [
      '家电清洗',
      'appliances',
      [
        ['空调清洗', 'air-conditioner'],
        ['油烟机清洗', 'range-hood'],
        ['洗衣机清洗', 'washing-machine'],
        ['冰箱清理', 'fridge'],
        ['热水器清洗', 'water-heater'],
        ['杀虫消毒', 'pest-control'],
        ['除甲醛', 'fresh-air'],
        ['收纳整理', 'tidying'],
      ],
    ],
    [
      '保姆月嫂',
      'baby',
      [
        ['陪护', 'companion'],
        ['月嫂', 'newborn'],
      ],
    ],
    ['上门维修', 'digital'],
    [
      '保洁清洗',
      'cleaning',
      [
        ['日常保洁', 'cleaning'],
        ['深度保洁', 'deep-cleaning'],
        ['擦玻璃', 'windows'],
      ],
    ],
    ['上门美业', 'beauty'],
    ['衣物洗护', 'laundry'],
    ['放心搬家', 'moving'],
    ['旧物回收', 'furniture'],
    ['教育', 'education'],
  ],
  group: [
    [
      '水果',
      'fruit',
      [
        ['浆果葡萄', 'berries'],
        ['瓜类', 'melons'],
        ['柑橘', 'citrus'],
        ['热带水果', 'tropical'],
        ['桃和苹果', 'peaches'],
      ],
    ],
    [
      '蔬菜水果',
      'fresh',
      [
        ['叶菜', 'fresh'],
        ['茄果玉米', 'corn'],
        ['菌菇', 'mushrooms'],
      ],
    ],
    [
      '肉禽蛋',
      'meat',
      [
        ['鲜蛋', 'eggs'],
        ['牛羊肉', 'meat'],
      ],
    ],
    [
      '海鲜水产',
      'seafood',
      [
        ['虾蟹', 'shellfish'],
        ['鲜鱼', 'seafood'],
      ],
    ],
    ['粮油', 'grain'],
    [
      '零食',
      'snacks',
      [
        ['乳品', 'dairy'],
        ['蜂蜜', 'honey'],
        ['日常补货', 'restock'],
      ],
    ],
  ],
};

const leaders: [name: string, place: string, address: string, east: number, north: number][] = [
  ['3栋老李', '3栋架空层自提点', '滨河路18号3栋1层', 60, 40],
  ['热心周阿姨', '南门岗亭自提点', '滨河路与梧桐街交叉口', 30, -170],
  ['面馆老板娘', '梧桐街自提点', '梧桐街27号', 350, -210],
];

const bannerRows: [title: string, picture: string, where: Banner['where'], product?: string][] = [
  ['鲜果团购节', 'fresh-fruit', 'group', '奶油草莓 500克'],
  ['家政到家', 'home-service', 'service', '家庭日常保洁'],
  ['社区早餐', 'breakfast', 'store', '招牌红烧牛肉面'],
  ['中秋团圆礼', 'mid-autumn', 'home', '手工广式月饼礼盒'],
  ['消费开盲盒', 'blind-box', 'home'],
  ['爱心公益', 'charity', 'charity'],
  ['健康体检日', 'health-check', 'home'],
  ['闲置换新', 'second-hand', 'home'],
  ['宠物友好日', 'pet-day', 'store'],
];

export function seedCatalogue(world: World): Catalogue {
  const categories: Category[] = [];
  for (const [trade, rows] of Object.entries(categoryRows) as [Trade, (typeof categoryRows)[Trade]][]) {
    for (const [name, picture, children = []] of rows) {
      const category = (name: string, picture: string) => ({
        id: world.newId(),
        name,
        picture: `categories/${picture}.webp`,
        trade,
      });
      const parent = category(name, picture);
      const inside = children.map((child) => ({ ...category(...child), parent }));
      categories.push(parent, ...inside);
    }
  }
  const pickups: PickupPoint[] = leaders.map(([leader, name, ...place]) => ({
    id: world.newId(),
    leader: world.residents.find(({ nickName }) => nickName === leader) ?? world.join('13500135099'),
    name,
    place: nearby(name, ...place),
  }));

  const shops: Shop[] = [];
  const workers: Worker[] = [];
  const products: Product[] = [];
  for (const { name, picture, text, at, goods, people = [] } of shopRows) {
    const n = shops.length;
    const shop: Shop = {
      kind: 'shop',
      id: world.newId(),
      name,
      picture: `${picture}.webp`,
      text,
      phone: `0571-8800${String(1200 + n * 17)}`,
      place: nearby(name, ...at),
      score: 4.6 + Math.round(chance(n, 2) * 4) / 10,
      hours: '08:00-21:30',
    };
    shops.push(shop);
    const team = people.map(([who, avatar, sex, about], i) => ({
      id: world.newId(),
      shop,
      name: who,
      avatar: `avatars/${avatar}.webp`,
      sex,
      text: about,
      score: 4.7 + (i % 4) / 10,
    }));
    workers.push(...team);
    for (const item of goods) products.push(product(item, shop, team, products.length));
  }

  function product(item: Goods, shop: Shop, team: Worker[], n: number): Product {
    const specs = item.specs.map(([name, yuan, before = yuan]) => ({
      id: world.newId(),
      name,
      fen: Math.round(yuan * 100),
      oldFen: Math.round(before * 100),
      stock: 20 + Math.round(chance(n, 5) * 180),
    }));
    return {
      kind: 'product',
      id: item.id ?? world.newId(),
      trade: item.trade,
      shop,
      category: categories.find(
        ({ name, trade }) => name === item.category && trade === item.trade,
      ) as Category,
      name: item.name,
      text: item.text,
      pictures: item.pictures.map((picture) => `${picture}.webp`),
      specs: specs as [Spec, ...Spec[]],
      sold: 12 + Math.round(chance(n, 9) * 1400),
      score: 4.5 + Math.round(chance(n, 4) * 5) / 10,
      workers: item.trade === 'service' ? team : [],
      ...(item.trade === 'group' && { pickup: pickups[n % pickups.length] }),
      ...(item.flashSale && { saleEnds: Date.now() + (6 + n) * 3_600_000 }),
    };
  }

  const banners = bannerRows.map(([title, picture, where, name]) => ({
    id: world.newId(),
    title,
    picture: `banners/${picture}.webp`,
    where,
    product: products.find((one) => one.name === name),
    ...(where === 'group' && { tall: 'banners/group-buying.webp' }),
  }));
  return { categories, shops, workers, products, pickups, banners };
}
