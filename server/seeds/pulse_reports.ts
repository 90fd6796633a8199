import type { Json } from '../../src/app/core/utils/json_value.ts';

/** What one hand's pulse says at one position, in words. */
interface Pulse {
  rate: number;
  depth: string;
  force: string;
}

type Sign = [value: string, text: string];

interface Constitution {
  name: string;
  also: string;
  score: number;
  overview: string;
  /** 气血, 血瘀, 寒象, 热象, 湿气, 气滞; "1" is as it should be. */
  signs: [Sign, Sign, Sign, Sign, Sign, Sign];
  organs: string[];
  meridians: number[];
  dampness: [number, number];
  risks: [name: string, value: number][];
  about: string;
  medicine: string[];
  food: string[];
  therapy: string[];
  sport: string[];
  massage: string;
  tune: [listen: string, instrument: string];
  care: string;
}

const fine = (text: string): Sign => ['1', text];
const off = (text: string): Sign => ['2', text];

const constitutions: Constitution[] = [
  {
    name: '气虚质',
    also: '痰湿质',
    score: 82,
    overview: '整体脉象平和，气血略显不足，湿气偏重。近期注意作息规律，饮食清淡，避免过度劳累。',
    signs: [
      off('气血略有不足'),
      fine('未见明显血瘀'),
      fine('无明显寒象'),
      fine('无明显热象'),
      off('湿气偏重'),
      fine('气机通畅'),
    ],
    organs: ['脾气虚', '肺气不足'],
    meridians: [12, -8, 22, 6, -15, 9, 18, -24, 5, 14, -6, 11],
    dampness: [36, 12],
    risks: [
      ['易疲劳', 42],
      ['易感冒', 35],
      ['消化不良', 28],
    ],
    about: '元气不足，容易气短、疲乏、出汗',
    medicine: ['黄芪', '党参', '茯苓'],
    food: ['山药', '小米', '红枣', '南瓜'],
    therapy: ['艾灸足三里', '按揉气海'],
    sport: ['八段锦', '散步'],
    massage: '用拇指按揉足三里，每侧三分钟<br/>早晚各一次，以微微酸胀为宜',
    tune: ['《春江花月夜》', '古筝、编钟，音色平和舒缓'],
    care: '午后小睡二十分钟，晚上十点半前入睡。',
  },
  {
    name: '平和质',
    also: '阴虚质',
    score: 91,
    overview: '脉象从容有力，节律整齐。稍有内热，平时多喝水，少熬夜，保持现在的好习惯。',
    signs: [
      fine('气血充足'),
      fine('未见明显血瘀'),
      fine('无明显寒象'),
      off('略有虚热'),
      fine('湿气正常'),
      fine('气机通畅'),
    ],
    organs: ['肾阴略虚'],
    meridians: [5, -4, 9, 3, -6, 12, 7, -9, 4, 6, -3, 8],
    dampness: [14, 8],
    risks: [
      ['睡眠不足', 22],
      ['眼睛干涩', 18],
    ],
    about: '阴阳调和，精力充沛',
    medicine: ['枸杞', '麦冬'],
    food: ['银耳', '百合', '梨', '芝麻'],
    therapy: ['按揉太溪', '睡前温水泡脚'],
    sport: ['慢跑', '太极拳'],
    massage: '用拇指按揉太溪，每侧两分钟<br/>睡前进行效果更好',
    tune: ['《梅花三弄》', '古琴、箫，音色清润'],
    care: '每天喝足一千五百毫升水，午后少喝浓茶。',
  },
];

const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / (values.length || 1);

/** From the frames of one position: its pulse rate, how deep it lies and how hard it beats. */
export function readPulse(frames: Json[]): Pulse {
  const of = (key: string) => mean(frames.map((frame) => Number(frame[key]) || 0));
  return {
    rate: Math.round(of('freq')),
    depth: of('pos') > 1800 ? '沉' : '中',
    force: of('peak') > 150 ? '适中' : '偏弱',
  };
}

const channel = ({ rate, depth, force }: Pulse) => ({
  freq: rate,
  freqExplain: rate >= 60 && rate <= 100 ? '' : '脉率不在每分钟 60 到 100 次之间，请休息后再测一次',
  pulsePos: depth,
  pulseFreq: '齐',
  pulsePeak: force,
  fluency: '流利',
  tension: '正常',
});

const keys = ['qixue', 'xueyu', 'han', 're', 'shiqi', 'qingzhi'];
const named = (names: string[]) => names.map((name) => ({ name }));

/** The analysis that the product's server makes of the pulse of one or both hands. */
export function analyse(name: string, time: string, hands: Map<number, Record<string, Pulse>>): Json {
  const pulses = [...hands.values()].flatMap((hand) => Object.values(hand));
  const isCalm = mean(pulses.map(({ rate }) => rate)) < 74;
  const one = constitutions[isCalm ? 0 : 1] as Constitution;
  const signs = one.signs.flatMap(([value, text], i) => [
    [keys[i], value],
    [`${keys[i]}Explain`, text],
  ]);
  const meridians = one.meridians.map((value, i) => [`c${i + 1}`, { value }]);
  return {
    score: one.score,
    report: {
      healthAssessmentOverview: one.overview,
      visitInfo: {
        patient: { name },
        visitTime: time,
        jkzs: { jiankang: one.score, ...Object.fromEntries(signs) },
      },
      ruzReport: {
        visitInfo: {
          parts: [...hands].map(([part, { cun, guan, chi }]) => ({
            part: String(part),
            cunResult: cun && channel(cun),
            guanResult: guan && channel(guan),
            chiResult: chi && channel(chi),
          })),
        },
        lifeGuideListV2: [{ listen: one.tune[0], instrument: one.tune[1] }],
        wellnessListV2: [{ content: one.care }],
      },
      physique: { name: one.name, tizhi: one.about, shiying: '换季时请及时增减衣物' },
      reportData: {
        physicalDialectics: {
          title: '体质辨证',
          items: named([one.name, one.also]),
          tips: `以${one.name}为主，兼有${one.also}。`,
        },
        dirtyDialectic: { title: '脏腑辨证', items: named(one.organs) },
        meridianBarChart: {
          title: '经络柱状图',
          ...Object.fromEntries(meridians),
          tips: '向上偏盛，向下偏弱，越靠近中线越平衡。',
        },
        moistureBlood: {
          title: '湿气血瘀',
          shiqi: { name: '湿气', value: one.dampness[0] },
          xueyu: { name: '血瘀', value: one.dampness[1] },
        },
        riskEstimate: {
          title: '风险预估',
          items: one.risks.map(([risk, value]) => ({ name: risk, value })),
          tips: '数值越小越好，仅供日常养护参考。',
        },
        chineseMedicineAdvice: { title: '中药建议', items: named(one.medicine) },
        dietaryAdvice: { title: '饮食建议', items: named(one.food) },
        physicalTherapyAdvice: { title: '理疗建议', items: named(one.therapy) },
        sportsAdvice: { title: '运动建议', items: named(one.sport) },
      },
      healthPlan: [{ amOperation: one.massage, amEfficacy: '健脾益气，安神助眠' }],
    },
  };
}
