import type { Json } from '../../src/app/core/utils/json_value.ts';

const phases = ['木运', '火运', '土运', '金运', '水运'];
/** The indexes in `phases` by the year's stem: 甲 and 己 are earth, 乙 and 庚 metal, and so on. */
const ofStem = [2, 3, 4, 0, 1];
const airs = ['厥阴风木', '少阴君火', '太阴湿土', '少阳相火', '阳明燥金', '太阳寒水'];
/** The main airs (主气), in the order in which they come every year. */
const mainAirs = ['厥阴风木', '少阴君火', '少阳相火', '太阴湿土', '阳明燥金', '太阳寒水'];
const day = 86_400_000;

const at = <T>(list: readonly T[], place: number) =>
  list[((place % list.length) + list.length) % list.length] as T;

/** The phases and airs (五运六气) of a day: those of the year, and the main and guest ones of the season. */
function readDay(birthday: string) {
  const date = new Date(birthday);
  const year = date.getUTCFullYear();
  const passed = (date.getTime() - Date.UTC(year, 0, 20)) / day;
  // The traditional year begins at 大寒, around 20 January.
  const own = passed < 0 ? year - 1 : year;
  const days = passed < 0 ? passed + 365 : passed;
  const [airStep, phaseStep] = [Math.floor(days / 60.9), Math.floor(days / 73.1)];
  const phase = at(ofStem, own - 4);
  const above = 1 + ((own - 4) % 6);
  return {
    phase: at(phases, phase),
    isStrong: own % 2 === 0,
    above: at(airs, above),
    below: at(airs, above + 3),
    mainAir: at(mainAirs, airStep),
    guestAir: at(airs, above + airStep - 2),
    mainPhase: at(phases, phaseStep),
    guestPhase: at(phases, phase + phaseStep),
  };
}

function draw({ phase, above, below }: ReturnType<typeof readDay>): string {
  const colors = ['#65cc5c', '#ff8626', '#e0b84c', '#9fb3c8', '#4d8dff'];
  const circles = phases.map((name, i) => {
    const angle = (i * 2 * Math.PI) / 5 - Math.PI / 2;
    const [x, y] = [160 + 96 * Math.cos(angle), 150 + 96 * Math.sin(angle)].map(Math.round) as [
      number,
      number,
    ];
    const [opacity, ink] = name === phase ? [1, '#fff'] : [0.35, '#333'];
    // White below, or the ring would show through the pale ones.
    return `<circle cx="${x}" cy="${y}" r="30" fill="#fff"/><circle cx="${x}" cy="${y}" r="30" fill="${colors[i]}" opacity="${opacity}"/><text x="${x}" y="${y + 5}" fill="${ink}">${name}</text>`;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 300" font-family="sans-serif" font-size="15" text-anchor="middle"><circle cx="160" cy="150" r="96" fill="none" stroke="#d7e3ec" stroke-width="2"/>${circles.join('')}<text x="160" y="145" fill="#333">司天 ${above}</text><text x="160" y="168" fill="#333">在泉 ${below}</text></svg>`;
}

export function fiveMovements(birthday: string): Json {
  const found = readDay(birthday);
  return {
    svgChart: draw(found),
    birthAnalysis: {
      keZhuJiaLin: `客主加临：${found.guestAir}加${found.mainAir}`,
      birthDate: `出生日期：${birthday}`,
      currentZhuQi: `主气：${found.mainAir}`,
      currentKeYun: `客运：${found.guestPhase}`,
      currentKeQi: `客气：${found.guestAir}`,
      currentZhuYun: `主运：${found.mainPhase}`,
    },
  };
}

const types: Record<string, { type: string; traits: string[]; tendencies: string[]; food: string[] }> = {
  木运: {
    type: '木形体质',
    traits: ['做事有条理', '容易操心', '筋骨柔韧'],
    tendencies: ['眼睛干涩', '肩颈僵硬', '睡眠浅'],
    food: ['绿叶菜', '枸杞菊花茶'],
  },
  火运: {
    type: '火形体质',
    traits: ['热情', '怕热', '面色红润'],
    tendencies: ['口干', '心烦', '多汗'],
    food: ['莲子', '百合', '苦瓜'],
  },
  土运: {
    type: '土形体质',
    traits: ['稳重', '胃口好', '肌肉厚实'],
    tendencies: ['腹胀', '身体困重', '舌苔偏厚'],
    food: ['山药', '薏米', '小米'],
  },
  金运: {
    type: '金形体质',
    traits: ['认真', '皮肤偏干', '声音清亮'],
    tendencies: ['咽干', '换季咳嗽', '皮肤瘙痒'],
    food: ['梨', '银耳', '白萝卜'],
  },
  水运: {
    type: '水形体质',
    traits: ['安静', '怕冷', '耐力好'],
    tendencies: ['腰膝酸软', '手脚凉', '夜尿多'],
    food: ['黑豆', '核桃', '羊肉'],
  },
};

export function constitutionOf(birthday: string): Json {
  const { type, traits, tendencies } = types[readDay(birthday).phase] ?? {};
  return { constitutionType: type, characteristics: traits, diseaseTendency: tendencies };
}

export const regulationOf = (birthday: string): Json => ({
  exerciseAdvice: ['每天散步30分钟', '练习八段锦'],
  dietAdvice: types[readDay(birthday).phase]?.food,
  emotionAdvice: ['听舒缓的音乐'],
  lifestyleAdvice: ['睡前用温水泡脚', '23点前睡觉'],
});
