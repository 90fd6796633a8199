/**
 * The posts of residents, newest first, by the author's phone or name. A picture from "videos" makes the post a video.
 * Its film has the same name, unless `film` is another.
 */
export const works: Record<string, [title: string, picture: string, film?: string][]> = {
  '13800138000': [
    ['小区的春天，每年都拍不够', 'neighbourhood/estate-spring'],
    ['周末早餐：松饼配蜂蜜', 'dishes/pancakes'],
    ['给妈妈挑的花', 'goods/bouquet'],
    ['楼下新开的花店，老板娘很会搭', 'neighbourhood/shop-flower'],
    ['第一次给女儿做生日蛋糕', 'dishes/cake'],
    ['阳台小花园改造完成', 'rooms/balcony'],
    ['下班路上的灯光', 'videos/evening-lights'],
    ['草莓季，一篮只要三十', 'goods/strawberry'],
    ['跟着周阿姨学包饺子', 'dishes/dumplings'],
    ['社区植树，认领了一棵小桂花', 'activities/tree-planting'],
    ['今天的厨房', 'videos/kitchen-today'],
    ['喷泉广场的傍晚', 'neighbourhood/fountain-square'],
    ['咖喱饭的正确打开方式', 'dishes/curry-rice'],
    ['面包店每天四点出炉', 'neighbourhood/shop-bakery'],
    ['客厅换了新窗帘', 'rooms/living-teal'],
    ['清炒时蔬，十分钟一盘', 'goods/greens'],
    ['草地野餐，带上这些就够了', 'activities/picnic'],
    ['银杏黄了，傍晚散步刚刚好', 'neighbourhood/estate-autumn'],
    ['自己烤的吐司', 'goods/bread'],
    ['给书房添一点绿', 'rooms/study-green'],
    ['水果到货啦', 'videos/fruit-arrived'],
    ['中秋做了一盒月饼', 'dishes/mooncake'],
    ['邻居送的蜜橘，好甜', 'goods/tangerine'],
    ['搬进澄屿花园的第一天', 'videos/new-home'],
  ],
  '13900139000': [
    ['八段锦，跟着我慢慢来', 'activities/morning-exercise'],
    ['广场舞队招新人', 'activities/dance-show'],
    ['老味道肉包子', 'dishes/meat-bun'],
    ['带小孙子去游乐场', 'neighbourhood/playground'],
    ['一壶好茶待客来', 'goods/tea'],
    ['红薯这样烤最甜', 'dishes/sweet-potato'],
    ['小区走一走', 'videos/estate-walk'],
  ],
  '13700137000': [
    ['厨房换了水槽，前后对比', 'rooms/kitchen-mint'],
    ['新家水电验收，跟我走一遍', 'videos/new-home'],
    ['自己修水管，先看这里', 'services/plumbing'],
    ['卫生间防水做两遍', 'rooms/bath-blue'],
    ['工具箱里都有什么', 'services/repair'],
    ['干完活来碗牛肉面', 'dishes/beef-noodles'],
  ],
  '13600136000': [
    ['一个人的小火锅', 'dishes/hotpot'],
    ['夜跑路上的灯', 'videos/evening-lights'],
    ['周三夜跑，缺一个配速五分半的', 'activities/running'],
    ['我的桌面', 'rooms/study'],
    ['球场晚上八点见', 'activities/ball-game'],
    ['新到的相机', 'goods/camera'],
    ['下班路上捡到的小可爱', 'pets/black-cat'],
  ],
  早起跑步的人: [
    ['六点半的风最舒服！今天又多了一位跑友，就是它不太听指挥🐕', 'videos/morning-run'],
    ['第一百个早晨，晨光里的小区', 'neighbourhood/estate-day'],
  ],
  热心周阿姨: [
    ['周阿姨的手速，数一数十秒包了几个？趁热，先偷吃一个🥟', 'videos/dumplings'],
    ['今晚七点半，新动作教学！跟不上没关系，气势不能输💃', 'videos/square-dance'],
    ['自家腌的小菜，给楼上楼下都送了点', 'goods/greens'],
  ],
  七楼的猫: [
    ['它每天下午三点准时来追这只蝴蝶，一次也没追上', 'videos/window-cat'],
    ['今日份橘猫，请查收', 'pets/cat'],
  ],
  种菜的老马: [
    ['从一粒种子到一盘沙拉，九十天浓缩成十三秒。谁说没有地就不能当农民🌱', 'videos/balcony-garden'],
    ['阳台种菜：第一茬番茄红了，邻居来摘', 'goods/tomato'],
    ['玉米熟了，今晚煮一锅', 'goods/corn'],
  ],
  沈阿公: [
    ['说好落子无悔的……爷爷：刚才那步不算！', 'videos/grandpa-chess'],
    ['老茶壶用了二十年，越用越亮', 'goods/tea'],
  ],
  豆豆爸: [
    ['第一球居然被扑出来了！守门员是隔壁的豆豆，专业接球十年，就是不还⚽', 'videos/ball-game'],
    ['豆豆六岁生日，谢谢邻居小朋友们', 'activities/birthday'],
  ],
  米粒: [
    ['东西比想象中多三倍……谢谢三位邻居搭把手，晚上火锅我请🍲', 'videos/moving-day'],
    ['新家的第一只访客', 'pets/rabbit'],
  ],
  茶语时光: [['什么都不做的二十秒，也很重要。窗外花开了，坐，喝茶🍵', 'videos/tea-time']],
  保安小赵: [['花瓣落在小路上，今天巡逻走得慢一点', 'videos/estate-walk', 'hls/estate-day/master.m3u8']],
  乐乐: [['三月三，风正好。把手机横过来，看谁家的风筝飞得最高🪁', 'videos/kite-day']],
  阿泽: [
    ['陪了奶奶三十年的台灯，拧两下又亮了。老物件，修一修还能再战三十年💡', 'videos/lamp-repair'],
    ['周末修好了吉他，楼下弹一首', 'goods/guitar'],
  ],
  秋秋: [
    ['周六上午九点，中心花园跳蚤市集！八件好物先剧透，手慢无🏃', 'videos/flea-market'],
    ['今年的第一场雪，七号楼下的雪人是谁堆的？围巾记得还给爷爷☃️', 'videos/first-snow'],
  ],
  面馆老板娘: [
    ['汤头熬了六个小时，明天换新菜单', 'dishes/beef-noodles'],
    ['打烊前的最后一碗，留给晚归的人', 'neighbourhood/shop-noodles'],
  ],
  何大厨: [
    ['椒盐大虾，火候就差那三十秒', 'dishes/fried-shrimp'],
    ['砂锅煲，天冷就该吃它', 'dishes/pan-stew'],
    ['教邻居家孩子包的饭团，像不像样？', 'dishes/rice-balls'],
  ],
  花开半夏: [['今天的花车，路过可以闻一闻', 'neighbourhood/shop-flower']],
  团团麻麻: [['团团的新积木朋友', 'goods/teddy-bear']],
  许医生: [['换季量血压，记得先坐五分钟', 'services/doctor']],
  大黄的主人: [['大黄今天学会握手了', 'pets/puppy']],
  北窗: [['加班回来，楼下的灯还亮着', 'neighbourhood/estate-dusk']],
  荷塘月色: [['广场的荷花灯，拍了三十张选一张', 'neighbourhood/fountain-square']],
};

/** Comments that go under anything. */
export const kindWords = [
  '真好看，收藏了！',
  '哈哈哈哈，太有意思了',
  '下次叫上我呀',
  '原来是在我们小区，我都没注意到',
  '学到了，周末试试',
  '赞一个👍',
  '看着就很有生活气息',
  '请问在哪里呀？我也想去',
  '每次刷到都觉得住在这里真好',
  '这个角度绝了',
  '邻居好，混个脸熟',
  '已经转给家里人看了',
];

/** Posts of everyday moments, which the author's page lists apart from `works`. */
export const moments: typeof works = {
  '13800138000': [
    ['和小可爱待着的午后', 'videos/pet-time'],
    ['奶茶续命', 'dishes/bubble-tea'],
    ['小狗等我下班', 'pets/puppy'],
    ['今天的晚霞', 'neighbourhood/estate-dusk'],
    ['加班餐也要好好吃', 'dishes/bento'],
    ['窗边来了一只松鼠', 'pets/squirrel'],
    ['女儿的新朋友', 'goods/teddy-bear'],
  ],
  '13900139000': [
    ['菜场回来', 'goods/tomato'],
    ['鹦鹉又学会一句', 'pets/parrot'],
  ],
  '13600136000': [['周末不出门', 'rooms/bedroom-blue']],
};

/** The longer texts and further pictures of some posts, by their first picture. */
export const stories: Record<string, { text: string; more?: string[] }> = {
  'videos/evening-lights': {
    text: '广场舞散场后谁都没舍得走，灯一盏盏亮起来，像有人给小区系了条围巾。明晚七点还在喷泉边，带上水杯和家里人，我们教第二段。零基础也没关系，站最后一排跟着比划就行。',
  },
  'videos/kitchen-today': {
    text: '今天的厨房：番茄炒蛋、清炒时蔬、一锅米饭。火候小提示——鸡蛋先炒到七分熟盛出来，番茄出汁了再倒回去，汤汁拌饭能多吃半碗。菜谱放在评论里，想学的邻居自取。',
  },
  'videos/new-home': {
    text: '搬进澄屿花园的第一天。钥匙在手里转了三圈才敢开门，阳光正好落在地板上。谢谢物业的小赵帮忙抬沙发，也谢谢对门阿姨送来的饺子，还是热的。',
  },
  'neighbourhood/estate-spring': {
    text: '小区的春天，每年都拍不够。东门的樱花今天开了七成，周末应该最好看；喷泉边的玉兰已经开始落了，要拍的抓紧。附上我踩过点的三个机位，早上八点前光线最柔，人也少。记得别摘花，也别让小朋友摇树。',
    more: ['neighbourhood/estate-day', 'neighbourhood/fountain-square', 'neighbourhood/playground'],
  },
  'dishes/pancakes': {
    text: '周末早餐：松饼配蜂蜜。一杯面粉、一个鸡蛋、半杯牛奶，小火两分钟翻面。',
    more: ['goods/honey', 'dishes/fried-eggs', 'goods/milk'],
  },
  'rooms/balcony': {
    text: '阳台小花园改造完成！花了三个周末和四百块：防腐木地板自己拼，花架是邻居送的旧书柜改的。朝南的阳台种番茄和薄荷都很好活，一周浇三次水。想要薄荷苗的留言，分了十几盆，先到先得。',
    more: ['goods/tomato', 'goods/greens'],
  },
  'activities/morning-exercise': {
    text: '八段锦，跟着我慢慢来。每天早上六点半，喷泉广场，不收费，不推销，穿双舒服的鞋就行。膝盖不好的邻居动作做一半，别勉强。',
    more: ['neighbourhood/fountain-square'],
  },
  'rooms/kitchen-mint': {
    text: '厨房换了水槽，前后对比。老水槽漏水把柜底泡坏了，这次换了加厚款，下水也重新做了防臭。总共两个小时，没动台面。水管接头记得每年看一次，手摸一圈没有水珠就放心。',
    more: ['services/plumbing', 'rooms/kitchen-navy'],
  },
  'pets/cat': { text: '今日份橘猫，请查收', more: ['pets/black-cat'] },
  'dishes/fried-shrimp': {
    text: '椒盐大虾，火候就差那三十秒。虾要吸干水再下锅，油温七成，炸到外壳发亮马上捞，回锅再炸三十秒。',
    more: ['goods/crab', 'dishes/pan-stew'],
  },
};

/** What the author answers to the first comment. */
export const thanks = [
  '谢谢捧场！',
  '欢迎来串门～',
  '下次一定叫你',
  '就在咱们小区，下楼右转',
  '哈哈，被你发现了',
];
