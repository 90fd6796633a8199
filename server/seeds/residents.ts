import type { Resident } from '../world.ts';

/** A number between 0 and 1 that looks random, but is the same at every start. Spreads likes, follows and so on. */
export const chance = (a: number, b: number) => ((a * 73 + b * 151 + a * b * 17) % 97) / 97;

/** People of 澄屿花园. Anybody else who signs in joins as a new resident. */
export const seedResidents = (): Resident[] => [
  {
    id: 1001,
    phone: '13800138000',
    nickName: '林小满',
    avatar: 'avatars/woman.webp',
    payPassword: '123456',
    sex: '1',
    birthday: '1991-05-21',
    remark:
      '住在3栋，喜欢做饭和种花，周末常去社区花园帮忙。阳台的三角梅每年春天都要修枝，想要花苗的邻居随时来敲门，拿新摘的菜来换也行。',
    city: '杭州市',
  },
  {
    // A long id, as on the real server, so that code which rounds ids fails in tests.
    id: 1948327650219483137n,
    phone: '13900139000',
    nickName: '周阿姨',
    avatar: 'avatars/grandma.webp',
    sex: '1',
    birthday: '1956-11-02',
    remark: '退休教师，早上在喷泉广场打太极。',
    city: '杭州市',
  },
  {
    id: 1003,
    phone: '13700137000',
    nickName: '老陈修修补补',
    avatar: 'avatars/repairman.webp',
    sex: '0',
    birthday: '1978-03-15',
    remark: '水电维修二十年，邻居有事随时喊我。',
    city: '杭州市',
  },
  {
    id: 1004,
    phone: '13600136000',
    nickName: '程诺',
    avatar: 'avatars/programmer.webp',
    sex: '0',
    birthday: '1996-08-30',
    remark: '',
    city: '杭州市',
  },
  ...seedNeighbours(),
];

/** More people of the estate: they post little, but they like, follow and are followed. */
const seedNeighbours = (): Resident[] =>
  neighbours.map(([nickName, avatar], i) => ({
    id: 2001 + i,
    phone: `135001350${String(i).padStart(2, '0')}`,
    nickName,
    avatar: `avatars/${avatar}.webp`,
    sex: '2',
    birthday: '',
    remark: '',
    city: '杭州市',
  }));

const neighbours: [name: string, avatar: string][] = [
  ['阿泽', 'young-man'],
  ['小满妈妈', 'office-woman'],
  ['保安小赵', 'guard'],
  ['方老师', 'teacher'],
  ['热心周阿姨', 'grandma-white'],
  ['3栋老李', 'grandpa'],
  ['面馆老板娘', 'cook'],
  ['早起跑步的人', 'x-mountain'],
  ['豆豆爸', 'man-short'],
  ['花开半夏', 'x-tulip'],
  ['许医生', 'doctor'],
  ['七楼的猫', 'x-cat'],
  ['王师傅', 'builder'],
  ['茶语时光', 'x-tea'],
  ['小艾同学', 'student-girl'],
  ['老顾', 'elder'],
  ['护士小林', 'nurse'],
  ['乐乐', 'boy'],
  ['向阳花', 'x-sunflower'],
  ['胡子叔叔', 'man-beard'],
  ['橙子味的风', 'girl'],
  ['何大厨', 'chef'],
  ['团团麻麻', 'x-panda'],
  ['沈阿公', 'grandpa-white'],
  ['北窗', 'office-man'],
  ['荷塘月色', 'x-lotus'],
  ['种菜的老马', 'farmer'],
  ['米粒', 'x-rabbit'],
  ['陆一鸣', 'student-boy'],
  ['秋秋', 'x-rose'],
  ['大黄的主人', 'x-dog'],
  ['光头强哥', 'man-bald'],
];
