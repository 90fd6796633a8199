import type { Resident } from '../world.ts';

const names: [name: string, avatar: string][] = [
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

/** More people of the estate: they post little, but they like, follow and are followed. */
export const seedNeighbours = (): Resident[] =>
  names.map(([nickName, avatar], i) => ({
    id: 2001 + i,
    phone: `135001350${String(i).padStart(2, '0')}`,
    nickName,
    avatar: `avatars/${avatar}.webp`,
    sex: '2',
    birthday: '',
    remark: '',
    city: '杭州市',
  }));
