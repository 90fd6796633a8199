import type { World } from '../world.ts';

export interface ProjectSeed {
  owner: string;
  title: string;
  text: string;
  pictures: string[];
  goal: number;
  raised: number;
  givers: number;
  isOpen: boolean;
  patient?: Record<string, string>;
  proofs: [name: string, text: string][];
}

/** Amounts in yuan. */
export const projectSeeds: ProjectSeed[] = [
  {
    owner: '13700137000',
    title: '帮小雨凑齐康复训练的费用',
    text: '小雨今年八岁，住在5栋，春天在放学路上摔伤了腿。手术很顺利，医生说只要坚持做完半年的康复训练，她就能重新跑起来。爸爸在工地干活，妈妈辞了工作陪护，家里的积蓄已经用在手术上了。训练每周三次，一次一百二十元，我们想请邻居们帮她走完这段路。每一笔支出都会贴在社区服务中心的公告栏里。',
    pictures: ['avatars/girl.webp', 'services/doctor.webp', 'neighbourhood/playground.webp'],
    goal: 18_000,
    raised: 12_460,
    givers: 173,
    isOpen: true,
    patient: {
      patientName: '小雨',
      patientSickness: '小腿骨折术后康复',
      patientRelation: '邻居',
      houseNum: '1套',
      housePrice: '自住',
      income: '每月约5200元',
      liabilities: '医疗借款3万元',
      socialSecurity: '有',
    },
    proofs: [
      ['许医生', '手术是在我们医院做的，康复计划属实。'],
      ['周阿姨', '小雨是我以前的学生，家里确实不容易。'],
    ],
  },
  {
    owner: '13900139000',
    title: '给社区图书角添一百本童书',
    text: '图书角的绘本已经翻旧了。我们想添一百本新书，周末讲故事用。',
    pictures: ['goods/books.webp', 'rooms/study.webp'],
    goal: 3000,
    raised: 2140,
    givers: 86,
    isOpen: true,
    proofs: [['豆豆爸', '孩子每周六都去，书真的不够看。']],
  },
  {
    owner: '13600136000',
    title: '独居老人的冬日暖心餐',
    text: '每个工作日中午，志愿者给小区里十二位独居老人送一顿热饭。一份饭十五元，您捐的每一元都会变成饭菜。',
    pictures: ['dishes/bento.webp', 'services/elder-care.webp'],
    goal: 10_800,
    raised: 4395,
    givers: 121,
    isOpen: true,
    proofs: [],
  },
  {
    owner: '13800138000',
    title: '流浪猫绝育与过冬猫屋',
    text: '花园里有九只流浪猫。绝育一只三百元，猫屋一个八十元，账目公开。',
    pictures: ['pets/cat.webp', 'pets/black-cat.webp'],
    goal: 3400,
    raised: 1280,
    givers: 47,
    isOpen: true,
    proofs: [['七楼的猫', '我家阳台能看到它们，冬天很冷。']],
  },
  {
    owner: '13800138000',
    title: '楼道扶手加装',
    text: '给没有电梯的两个单元加装扶手，已经完工，谢谢大家。',
    pictures: ['neighbourhood/estate-autumn.webp'],
    goal: 2600,
    raised: 2600,
    givers: 64,
    isOpen: false,
    proofs: [],
  },
];

export const giversOf = (world: World) => world.residents.slice(4, 12);
