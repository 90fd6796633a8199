/** A chat line: who says it (a phone), what, and how many minutes ago. */
type Line = [phone: string, text: string, minutesAgo: number];

const [xiaoman, zhou, chen, cheng] = ['13800138000', '13900139000', '13700137000', '13600136000'];

export const privateChats: Line[][] = [
  [
    [zhou, '小满，明天早上打太极，你来不来？', 1530],
    [xiaoman, '来的来的！还是七点，喷泉广场吗？', 1522],
    [zhou, '对，穿双软底鞋。', 1519],
    [zhou, '我蒸了一锅菜包子，给你留了六个。', 38],
    [zhou, '有空上来拿，2栋501。', 37],
  ],
  [
    [xiaoman, '陈师傅，厨房水龙头一直滴水，您今天有空吗？', 2960],
    [chen, '下午四点以后可以，先把下面的阀门关小一点。', 2951],
    [xiaoman, '好的，谢谢师傅！', 2950],
    [chen, '垫片换好了，要是再滴就告诉我。', 2630],
  ],
  [
    [cheng, '你好，二手区那辆自行车还在吗？', 260],
    [xiaoman, '还在，九成新，晚上可以来试骑。', 251],
    [cheng, '太好了，我八点到3栋楼下。', 249],
  ],
  [
    [chen, '周老师，客厅的灯管我给您带来了。', 4400],
    [zhou, '麻烦你了，晚上在家吃饭吧。', 4390],
  ],
];

export const groups = [
  {
    name: '3栋邻里互助群',
    notice: '有事互相帮个忙，请勿发广告。',
    picture: 'neighbourhood/estate-day.webp',
    members: [xiaoman, zhou, chen, cheng],
    lines: [
      [zhou, '楼道里的灯修好了，大家晚上小心台阶。', 1800],
      [chen, '谁家要换净水滤芯，我周末统一带。', 320],
      [xiaoman, '我要一个，谢谢陈师傅！', 315],
      [cheng, '我也要一个。', 96],
    ] as Line[],
  },
  {
    name: '喷泉广场太极队',
    notice: '每天早上七点，下雨改在架空层。',
    picture: 'activities/morning-exercise.webp',
    members: [zhou, xiaoman],
    lines: [[zhou, '明天学第三式，没来过的也欢迎。', 700]] as Line[],
  },
];

/** The phones of residents who have sent friend requests to the first four, whom developers sign in as. */
export const eager = [cheng, chen];

export const notifications = [
  {
    title: '停水通知',
    content: '因管道检修，2栋、3栋明日9:00至11:30停水，请提前储水。',
    hoursAgo: 5,
  },
  {
    title: '体检预约开放',
    content: '社区卫生站本周六为60岁以上居民免费测量血压和血糖，现在可以预约。',
    hoursAgo: 29,
  },
  { title: '系统服务通知', content: '欢迎使用系统服务通知服务', hoursAgo: 220 },
];

export const broadcasts = ['今天有雨，出门记得带伞', '喷泉广场晚上七点半放露天电影'];
