import type { Activity, Organisation } from '../shared/activities.ts';
import type { World } from '../world.ts';
import { spotAt } from './listings.ts';
import { places } from './places.ts';
import { chance } from './residents.ts';

const organisationRows: [name: string, logo: string, members: number, text: string][] = [
  ['澄屿志愿服务队', 'activities/tree-planting', 128, '邻居们自己的队伍：清河道、看花园、帮独居老人买菜。'],
  ['银龄互助社', 'activities/morning-exercise', 64, '低龄老人陪高龄老人，量血压、读报、下棋。'],
  ['小书虫公益图书角', 'goods/books', 41, '旧书换新书，周末给孩子们讲故事。'],
  ['毛孩子救助站', 'pets/cat', 37, '给小区的流浪猫狗找家，也教大家文明养宠。'],
];

export const seedOrganisations = (world: World): Organisation[] =>
  organisationRows.map(([name, logo, members, text]) => ({
    kind: 'organisation',
    id: world.newId(),
    name,
    logo: `${logo}.webp`,
    text,
    members,
  }));

/** Days from now and the hour; places; whose it is: nobody's is the estate's own. */
const activityRows: [string, string, string, number, number, number, string, string?][] = [
  [
    '旧物交换集市',
    'second-hand-fair',
    '喷泉广场',
    2,
    9,
    60,
    '带上闲置的好东西来换。摊位先到先得，雨天顺延一周。',
  ],
  [
    '一起种棵树',
    'tree-planting',
    '澄屿公园',
    3,
    15,
    40,
    '工具和树苗都准备好了，穿一双不怕脏的鞋。',
    '澄屿志愿服务队',
  ],
  [
    '广场太极晨练',
    'morning-exercise',
    '喷泉广场',
    1,
    7,
    30,
    '周阿姨带队，零基础也可以，穿软底鞋。',
    '银龄互助社',
  ],
  ['邻里草地野餐', 'picnic', '澄屿公园', 5, 11, 50, '每家带一个菜，餐垫物业提供。'],
  ['社区文艺演出', 'dance-show', '喷泉广场', 9, 19, 200, '十二个节目，最后一个是全场合唱。'],
  ['周三夜跑团', 'running', '澄屿公园', 4, 20, 25, '五公里慢跑，有人领跑也有人压尾。'],
  [
    '给独居老人过生日',
    'birthday',
    '澄屿社区服务中心',
    6,
    14,
    12,
    '这个月有三位寿星，一起做长寿面。',
    '银龄互助社',
  ],
  ['少年足球友谊赛', 'ball-game', '澄屿小学', -3, 10, 22, '六到十岁，分两队踢四十分钟。'],
  ['河道清洁日', 'running', '运河文化公园', -8, 9, 30, '清走了十四袋垃圾，谢谢大家。', '澄屿志愿服务队'],
];

const hour = 3_600_000;

export function seedActivities(world: World, organisations: Organisation[]): Activity[] {
  // Midnight in China.
  const today = Math.floor((Date.now() + 8 * hour) / (24 * hour)) * 24 * hour - 8 * hour;
  return activityRows
    .map(([title, picture, where, days, at, free, text, organisation], n): Activity => {
      const starts = today + days * 24 * hour + at * hour;
      const people = world.residents.filter((_, i) => chance(n + 2, i + 3) < 0.3).slice(0, free - 2);
      return {
        kind: 'activity',
        id: world.newId(),
        organisation: organisations.find(({ name }) => name === organisation),
        title,
        text,
        pictures: [`activities/${picture}.webp`],
        place: spotAt(places.find(({ name }) => name === where) ?? (places[0] as (typeof places)[0])),
        starts,
        ends: starts + 2 * hour,
        closes: starts - hour,
        places: free,
        signUps: people.map((resident, i) => ({
          id: world.newId(),
          resident,
          name: resident.nickName,
          phone: resident.phone,
          people: 1 + (i % 2),
          time: starts - (30 + i) * hour,
          ...(starts < Date.now() && { arrived: starts, left: starts + 2 * hour }),
        })),
      };
    })
    .sort((a, b) => a.starts - b.starts);
}
