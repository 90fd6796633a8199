import type { Trade } from '../shared/catalogue.ts';

type SpecRow = [name: string, yuan: number, before?: number];

export interface Goods {
  /** Only for products that the assistant's answers show (seeds/answers.ts). */
  id?: number;
  trade: Trade;
  category: string;
  name: string;
  text: string;
  pictures: string[];
  specs: SpecRow[];
  flashSale?: true;
}

interface ShopRow {
  name: string;
  picture: string;
  text: string;
  /** Address, metres east and north of 澄屿花园. */
  at: [address: string, east: number, north: number];
  goods: Goods[];
  people?: [name: string, avatar: string, sex: '0' | '1', text: string][];
}

const selling =
  (trade: Trade, more: Partial<Goods> = {}) =>
  (category: string, name: string, picture: string, specs: SpecRow[], text: string, id?: number): Goods => ({
    trade,
    category,
    name,
    pictures: [picture],
    specs,
    text,
    ...(id && { id }),
    ...more,
  });
const store = selling('store');
const service = selling('service');
const group = selling('group');
const flashSale = selling('group', { flashSale: true });

export const shops: ShopRow[] = [
  {
    name: '巷口面馆',
    picture: 'neighbourhood/shop-noodles',
    text: '开了十二年的老面馆，汤头每天现熬。',
    at: ['梧桐街27号', 350, -210],
    goods: [
      store(
        '面食',
        '招牌红烧牛肉面',
        'dishes/beef-noodles',
        [
          ['一碗', 22, 28],
          ['加肉', 30, 36],
        ],
        '牛腱子慢炖三小时，面条现擀。到店出示券码即可。',
        3104,
      ),
      store('面食', '现煎鲜肉包 四只', 'dishes/meat-bun', [['四只', 10, 12]], '早上六点半到十点供应。'),
      store('家常菜', '砂锅煲双人餐', 'dishes/pan-stew', [['双人', 58, 76]], '一荤一素一汤，米饭管够。'),
    ],
  },
  {
    name: '何大厨的小厨房',
    picture: 'dishes/dumplings',
    text: '家常味道，不放味精。',
    at: ['书院路11号', -260, 380],
    goods: [
      store(
        '家常菜',
        '现包鲜肉水饺 20只',
        'dishes/dumplings',
        [
          ['鲜肉', 18, 24],
          ['三鲜', 22, 28],
        ],
        '当天剁馅当天包，可以带生的回家煮。',
        3105,
      ),
      store(
        '家常菜',
        '椒盐大虾',
        'dishes/fried-shrimp',
        [
          ['小份', 38, 48],
          ['大份', 66, 82],
        ],
        '活虾现做，要等十五分钟。',
      ),
      store(
        '家常菜',
        '暖胃番茄火锅',
        'dishes/hotpot',
        [
          ['双人', 98, 128],
          ['四人', 168, 218],
        ],
        '番茄熬底，老人孩子都能吃。',
      ),
      store('家常菜', '周末烤鸡腿', 'dishes/roast-chicken', [['两只', 26, 32]], '只在周六周日供应。'),
    ],
  },
  {
    name: '轻食角落',
    picture: 'dishes/salad',
    text: '少油少盐，也好吃。',
    at: ['运河东路3号', 520, 290],
    goods: [
      store('轻食', '鲜蔬鸡胸沙拉', 'dishes/salad', [['一份', 26, 32]], '鸡胸低温慢煮，酱汁另放。', 3106),
      store('轻食', '营养便当', 'dishes/bento', [['一份', 28, 35]], '每天换菜，工作日十一点半前下单。'),
      store(
        '轻食',
        '寿司拼盘',
        'dishes/sushi',
        [
          ['八枚', 36, 45],
          ['十六枚', 66, 88],
        ],
        '当天的鱼，两小时内吃完口感最好。',
      ),
      store(
        '饮品',
        '手作奶茶',
        'dishes/bubble-tea',
        [
          ['中杯', 12, 15],
          ['大杯', 15, 18],
        ],
        '鲜奶加红茶，甜度可选。',
      ),
    ],
  },
  {
    name: '四点面包房',
    picture: 'neighbourhood/shop-bakery',
    text: '每天凌晨四点开炉。',
    at: ['梧桐街9号', 220, -90],
    goods: [
      store(
        '蛋糕甜点',
        '生日蛋糕',
        'dishes/cake',
        [
          ['六寸', 128, 158],
          ['八寸', 188, 228],
        ],
        '动物奶油，提前一天预订，可以写字。',
        3102,
      ),
      store('蛋糕甜点', '北海道吐司', 'goods/bread', [['一条', 16, 20]], '不加一滴水，撕着吃最香。'),
      store(
        '蛋糕甜点',
        '手工广式月饼礼盒',
        'dishes/mooncake',
        [['六枚', 99, 138]],
        '莲蓉蛋黄、五仁、豆沙各两枚。',
      ),
      store('蛋糕甜点', '松饼早餐', 'dishes/pancakes', [['一份', 19, 24]], '配蜂蜜和一杯牛奶。'),
    ],
  },
  {
    name: '半夏花店',
    picture: 'neighbourhood/shop-flower',
    text: '花每天早上从斗南空运过来。',
    at: ['滨河路30号', 110, 50],
    goods: [
      store(
        '鲜花绿植',
        '每周一束',
        'goods/bouquet',
        [
          ['单次', 39, 49],
          ['包月四次', 138, 176],
        ],
        '花材由老板娘搭配，送到楼下。',
        3101,
      ),
      store(
        '鲜花绿植',
        '心意礼盒',
        'goods/gift-box',
        [['一盒', 129, 159]],
        '鲜花加巧克力，可以附一张手写卡片。',
      ),
    ],
  },
  {
    name: '安心大药房',
    picture: 'neighbourhood/shop-pharmacy',
    text: '执业药师在店，营业到晚上十点。',
    at: ['梧桐街16号', 270, -120],
    goods: [
      store(
        '送药上门',
        '家用电子体温计',
        'goods/thermometer',
        [['一支', 39.9, 49.9]],
        '软头防水，十秒出结果。到店自取。',
        3103,
      ),
      store('超市便利', '温和洗护套装', 'goods/lotion', [['两瓶装', 59, 79]], '敏感肌也能用。'),
    ],
  },
  {
    name: '毛孩子之家',
    picture: 'pets/poodle',
    text: '洗澡、寄养、用品，都在小区东门。',
    at: ['书院路20号', -180, 120],
    goods: [
      store(
        '宠物',
        '小型犬洗澡美容',
        'pets/poodle',
        [
          ['洗澡', 68, 88],
          ['洗澡加修剪', 138, 168],
        ],
        '全程可以看，不用笼烘。',
      ),
      store('宠物', '猫咪寄养一晚', 'pets/cat', [['一晚', 50, 60]], '独立小房间，每天发两段视频。'),
    ],
  },
  {
    name: '老陈水电维修',
    picture: 'services/repair',
    text: '二十年老师傅，就住在小区旁边。',
    at: ['梧桐街31号', 390, -260],
    people: [
      ['陈建平', 'repairman', '0', '水电维修二十年，先看后报价。'],
      ['小吴', 'builder', '0', '跟陈师傅学了三年，擅长家电清洗。'],
    ],
    goods: [
      service(
        '管道疏通',
        '管道疏通 上门服务',
        'services/plumbing',
        [
          ['一处', 68, 88],
          ['两处', 118, 158],
        ],
        '厨房、地漏、马桶都可以，通不开不收费。',
      ),
      service(
        '水电维修',
        '水电检修套餐',
        'services/repair',
        [['一套', 128, 168]],
        '全屋线路和水阀检查，含两个水龙头更换。',
      ),
      service(
        '空调清洗',
        '空调深度清洗',
        'services/repair',
        [
          ['挂机', 89, 119],
          ['柜机', 129, 169],
        ],
        '拆洗滤网和风轮，高温消毒。',
      ),
    ],
  },
  {
    name: '安心到家家政',
    picture: 'services/cleaning',
    text: '阿姨都有健康证，固定一个人来。',
    at: ['书院路8号', -210, 150],
    people: [
      ['刘阿姨', 'woman', '1', '做事细，厨房油污是强项。'],
      ['赵阿姨', 'cook', '1', '会做杭帮菜，也能照看老人。'],
      ['孙师傅', 'builder', '0', '擦玻璃和搬重物找他。'],
    ],
    goods: [
      service(
        '日常保洁',
        '家庭日常保洁',
        'services/cleaning',
        [
          ['2小时', 90, 110],
          ['4小时', 168, 210],
        ],
        '自带工具，客厅厨房卫生间都做到。',
      ),
      service(
        '深度保洁',
        '搬家前后深度保洁',
        'services/cleaning',
        [
          ['60平以内', 299, 368],
          ['100平以内', 459, 560],
        ],
        '两个人一起来，当天做完。',
      ),
      service(
        '擦玻璃',
        '全屋擦玻璃',
        'services/cleaning',
        [['全屋', 160, 200]],
        '里外都擦，十层以上请先确认窗型。',
      ),
      service(
        '陪护',
        '居家照护半天',
        'services/elder-care',
        [['4小时', 180, 220]],
        '做饭、陪聊、测血压，陪着去散步。',
      ),
      service('放心搬家', '同城小搬家', 'services/moving', [['一车', 260, 320]], '三公里以内，含两位师傅。'),
    ],
  },
  {
    name: '云舒推拿理发',
    picture: 'services/massage',
    text: '行动不便的老人可以上门。',
    at: ['滨河路52号', 230, 130],
    people: [
      ['云舒', 'woman', '1', '中医推拿师，从业九年。'],
      ['阿凯', 'man-beard', '0', '理发十五年，小朋友不哭。'],
    ],
    goods: [
      service(
        '推拿',
        '肩颈推拿',
        'services/massage',
        [
          ['45分钟', 128, 158],
          ['90分钟', 218, 288],
        ],
        '久坐的人最需要。孕妇请先说明。',
      ),
      service(
        '上门美业',
        '上门理发',
        'services/haircut',
        [
          ['一位', 45, 60],
          ['全家三位', 118, 150],
        ],
        '带齐工具，剪完把碎发扫干净。',
      ),
    ],
  },
  {
    name: '鲜果时光',
    picture: 'neighbourhood/shop-fruit',
    text: '产地直发，坏一个赔一个。',
    at: ['滨河路22号', 60, -40],
    goods: [
      group(
        '浆果葡萄',
        '奶油草莓 500克',
        'goods/strawberry',
        [
          ['500克', 29.9, 39.9],
          ['1千克', 55, 75],
        ],
        '清晨采摘，当天到。',
      ),
      group(
        '浆果葡萄',
        '阳光玫瑰葡萄 一串',
        'goods/grapes',
        [
          ['一串', 25, 35],
          ['两串', 46, 66],
        ],
        '一串约六百克，冰一下更好吃。',
      ),
      flashSale(
        '瓜类',
        '麒麟西瓜 一个',
        'goods/watermelon',
        [['约4千克', 19.9, 32]],
        '敲着就甜，切开不沙包换。',
      ),
      group('柑橘', '涌泉蜜橘 五斤', 'goods/tangerine', [['五斤', 28, 38]], '皮薄无籽，孩子自己能剥。'),
      flashSale('热带水果', '海南芒果 三斤', 'goods/mango', [['三斤', 22.8, 36]], '放两天变软就能吃。'),
      group('桃和苹果', '水蜜桃 六只装', 'goods/peach', [['六只', 36, 48]], '轻拿轻放，软的先吃。'),
      group(
        '桃和苹果',
        '阿克苏苹果 五斤',
        'goods/apple',
        [['五斤', 32.9, 42]],
        '糖心要切开看，个头不大但甜。',
      ),
    ],
  },
  {
    name: '澄屿农贸市场',
    picture: 'neighbourhood/shop-grocery',
    text: '摊主们一起供货，晚上七点前到自提点。',
    at: ['梧桐街31号', 390, -260],
    goods: [
      group('叶菜', '本地青菜 三把', 'goods/greens', [['三把', 6.9, 9]], '老马家的地里早上刚割的。'),
      flashSale('茄果玉米', '普罗旺斯番茄 两斤', 'goods/tomato', [['两斤', 9.9, 16]], '生吃炒蛋都好。'),
      group('茄果玉米', '水果玉米 六根', 'goods/corn', [['六根', 18, 25]], '可以生吃，煮五分钟更甜。'),
      group('菌菇', '鲜香菇 一斤', 'goods/mushroom', [['一斤', 12.5, 16]], '肉厚，炖鸡最香。'),
      group('鲜蛋', '散养土鸡蛋 三十枚', 'goods/eggs', [['三十枚', 36, 45]], '破损当场换。'),
      group('牛羊肉', '鲜牛腱子 一斤', 'goods/steak', [['一斤', 49, 58]], '当天屠宰，可以帮切。'),
      group(
        '虾蟹',
        '阳澄湖大闸蟹 四只',
        'goods/crab',
        [
          ['三两母蟹', 128, 168],
          ['四两公蟹', 158, 208],
        ],
        '活蟹到家，附紫苏和姜醋。',
      ),
      group('鲜鱼', '鲜活鲈鱼 一条', 'goods/fish', [['约一斤', 26, 32]], '杀好洗净，回家直接蒸。'),
    ],
  },
  {
    name: '晨光牧场鲜奶站',
    picture: 'goods/milk',
    text: '牧场到家不超过二十四小时。',
    at: ['梧桐街20号', 320, -170],
    goods: [
      group('粮油', '东北大米 十斤', 'goods/rice', [['十斤', 39.9, 52]], '今年的新米，煮粥特别香。'),
      flashSale('乳品', '鲜牛奶 六瓶', 'goods/milk', [['六瓶', 33, 45]], '巴氏杀菌，七天内喝完。'),
      group('蜂蜜', '野生蜂蜜 一瓶', 'goods/honey', [['500克', 58, 78]], '冬天会结晶，是正常的。'),
      group('日常补货', '抽纸卷纸家庭装', 'goods/tissue', [['十二卷', 26.9, 35]], '柔软不掉屑。'),
    ],
  },
  {
    name: '小满洗护到家',
    picture: 'services/cleaning',
    text: '拆得开，装得回，洗完给您看水有多黑。',
    at: ['滨河路66号', 310, 150],
    people: [
      ['小孟', 'repairman', '0', '家电拆洗六年，自带防水布。'],
      ['秦姐', 'office-woman', '1', '收纳师，衣柜一下午理完。'],
    ],
    goods: [
      service(
        '油烟机清洗',
        '油烟机拆洗',
        'services/cleaning',
        [['一台', 139, 179]],
        '风轮拆下来高温蒸，油盒换新。',
      ),
      service(
        '洗衣机清洗',
        '洗衣机内筒清洗',
        'services/repair',
        [
          ['波轮', 99, 129],
          ['滚筒', 149, 189],
        ],
        '内筒拆出来洗，不是倒一包药。',
      ),
      service(
        '冰箱清理',
        '冰箱除味清理',
        'services/cleaning',
        [['一台', 79, 99]],
        '搁板逐块洗，封条里也擦。',
      ),
      service('热水器清洗', '热水器除垢', 'services/repair', [['一台', 89, 119]], '顺便看镁棒要不要换。'),
      service(
        '杀虫消毒',
        '全屋杀虫消毒',
        'services/cleaning',
        [['100平以内', 168, 220]],
        '用药对孩子和宠物安全，通风两小时。',
      ),
      service('除甲醛', '新房除甲醛', 'services/painting', [['每间', 198, 260]], '做完一周后免费复测。'),
      service('收纳整理', '衣柜收纳整理', 'services/nanny', [['4小时', 260, 320]], '不强迫您扔东西。'),
      service('月嫂', '月嫂试工一天', 'services/nanny', [['一天', 280, 360]], '先见面，合适再约满月。'),
      service('上门维修', '小家电上门检修', 'services/repair', [['一件', 49, 69]], '修不好不收费。'),
      service('衣物洗护', '羽绒服洗护取送', 'services/delivery', [['一件', 39, 59]], '上门取，三天送回。'),
      service(
        '旧物回收',
        '旧家具上门清运',
        'services/moving',
        [['一件', 30, 50]],
        '能用的会送去社区旧物角。',
      ),
    ],
  },
];
