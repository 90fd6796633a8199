import { asMap, asMaps, isMap, type Json } from '@/app/core/utils/json_value';

/** Returns the fallback for blanks, "null" and records, which some reports contain in place of a text. */
function text(value: unknown, fallback = ''): string {
  const word = isMap(value) ? '' : String(value ?? '').trim();
  return word === '' || word === 'null' ? fallback : word;
}

function number(value: unknown): number | undefined {
  const word = text(value);
  return word !== '' && Number.isFinite(Number(word)) ? Number(word) : undefined;
}

/** Returns an empty text without a value; `paragraphs` leaves such lines out. */
const line = (label: string, value: unknown) => (text(value) ? `${label}：${text(value)}` : '');
const paragraphs = (...lines: string[]) => lines.filter(Boolean).join('\n\n');

const tipsOf = ({ tips }: Json) =>
  Array.isArray(tips)
    ? tips
        .map((tip) => text(tip))
        .filter(Boolean)
        .join('\n')
    : text(tips);

export interface PulseSign {
  name: string;
  text: string;
  isFine: boolean;
}

export interface PulseHand {
  name: string;
  positions: { name: string; metrics: { text: string; note: string }[] }[];
}

export interface PulseValue {
  name: string;
  /** Undefined where the server gave none. */
  value?: number;
}

type PulseContent =
  | { kind: 'text'; text: string }
  | { kind: 'signs'; signs: PulseSign[] }
  | { kind: 'hands'; hands: PulseHand[] }
  | { kind: 'names'; names: string[] }
  | { kind: 'values'; values: PulseValue[] }
  | { kind: 'bars'; bars: PulseValue[] }
  | { kind: 'plan'; methods: { name: string; lines: string[] }[] };

/** One card of a report. */
export type PulseSection = { title: string; tips?: string } & PulseContent;

/** The server's report of a pulse measurement. Cards without data are left out. */
export interface PulseReport {
  /** The patient's name, if known. */
  title: string;
  physique: string;
  time: string;
  score?: number;
  sections: PulseSection[];
}

const signNames = {
  qixue: '气血',
  xueyu: '血瘀',
  han: '寒象',
  re: '热象',
  shiqi: '湿气',
  qingzhi: '气滞',
};

const readSigns = (signs: Json): PulseSign[] =>
  Object.entries(signNames).flatMap(([key, name]) => {
    const said = text(signs[`${key}Explain`]) || text(signs[key]);
    return said ? [{ name, text: said, isFine: text(signs[key]) === '1' }] : [];
  });

const positionNames = { cunResult: '寸部', guanResult: '关部', chiResult: '尺部' };
const metricNames: Record<string, [name: string, unit: string]> = {
  freq: ['脉率', ' 次/分'],
  pulsePos: ['脉位', ''],
  pulseFreq: ['脉律', ''],
  pulsePeak: ['搏动力度', ''],
  fluency: ['流利度', ''],
  tension: ['紧张度', ''],
};

const readHand = (part: Json): PulseHand => ({
  name: { '0': '左手', '1': '右手' }[text(part.part)] ?? '脉象',
  positions: Object.entries(positionNames).flatMap(([key, name]) => {
    const position = asMap(part[key]);
    const metrics = Object.entries(metricNames).flatMap(([metric, [label, unit]]) => {
      const value = text(position[metric]);
      if (!value || value === '暂无') return [];
      return [{ text: `${label}：${value}${unit}`, note: text(position[`${metric}Explain`]) }];
    });
    return metrics.length > 0 ? [{ name, metrics }] : [];
  }),
});

const namesOf = ({ items }: Json) => asMaps(items).map(({ name }) => text(name, '--'));

/** Every key of `map` except `title` and `tips` is a factor. */
const factorsOf = (map: Json): PulseValue[] =>
  Object.entries(map)
    .filter(([key, factor]) => key !== 'title' && key !== 'tips' && Object.keys(asMap(factor)).length > 0)
    .map(([key, factor]) => ({ name: text(asMap(factor).name, key), value: number(asMap(factor).value) }));

/** "c12" holds the reading of meridian 12. */
const meridiansOf = (map: Json): PulseValue[] =>
  Object.entries(map)
    .filter(([key, reading]) => /^c\d+$/.test(key) && Object.keys(asMap(reading)).length > 0)
    .map(([key, reading]) => ({ name: key.slice(1), value: number(asMap(reading).value) }))
    .sort((a, b) => Number(a.name) - Number(b.name));

const methodNames = { am: '按摩调理', aj: '艾灸调理', bg: '拔罐调理', gs: '刮痧调理' };

const readMethods = (plan: Json) =>
  Object.entries(methodNames).flatMap(([key, name]) => {
    const lines = [
      line('操作方法', plan[`${key}Operation`]),
      line('调理作用', plan[`${key}Efficacy`]),
      line('注意事项', plan[`${key}Precaution`]),
      line('禁忌', plan[`${key}Contraindication`]),
    ].filter(Boolean);
    return lines.length > 0 ? [{ name, lines: lines.map((one) => one.replaceAll('<br/>', '\n')) }] : [];
  });

const isFilled = (map: Json) => Object.keys(map).length > 0;

/** Reads the server's record of a report, which has some parts at different places in different reports. */
export function readPulseReport(record: unknown): PulseReport {
  const outer = asMap(record);
  const inner = isFilled(asMap(outer.report)) ? asMap(outer.report) : outer;
  const data = isFilled(asMap(inner.reportData)) ? asMap(inner.reportData) : asMap(outer.reportData);
  const visit = asMap(inner.visitInfo);
  const device = asMap(inner.ruzReport);
  const physique = asMap(inner.physique);

  const card = (key: string, title: string, make: (map: Json) => PulseContent): PulseSection[] => {
    const map = asMap(data[key]);
    return isFilled(map) ? [{ ...make(map), title: text(map.title, title), tips: tipsOf(map) }] : [];
  };
  const names = (map: Json): PulseContent => ({ kind: 'names', names: namesOf(map) });
  const factors = (map: Json): PulseContent => ({ kind: 'values', values: factorsOf(map) });
  const texts = (title: string, content: string): PulseSection[] =>
    content ? [{ title, kind: 'text', text: content }] : [];

  const signs = readSigns(asMap(visit.jkzs));
  const hands = asMaps(asMap(device.visitInfo).parts).map(readHand);
  return {
    title: text(asMap(visit.patient).name ?? outer.title ?? visit.projectName, '脉诊报告'),
    physique: text(physique.name ?? outer.physique),
    time: text(outer.examTime ?? visit.visitTime ?? outer.createTime),
    score: number(outer.score ?? asMap(visit.jkzs).jiankang),
    sections: [
      ...texts('健康评估', text(inner.healthAssessmentOverview)),
      ...(signs.length > 0 ? [{ title: '健康辨识', kind: 'signs' as const, signs }] : []),
      ...(hands.length > 0 ? [{ title: '脉象分析', kind: 'hands' as const, hands }] : []),
      ...card('measurementJudgment', '测量提示', () => ({ kind: 'text', text: '' })),
      ...card('physicalDialectics', '体质辨证', names),
      ...card('dirtyDialectic', '脏腑辨证', names),
      ...card('meridianBarChart', '经络柱状图', (map) => ({ kind: 'bars', bars: meridiansOf(map) })),
      ...card('moistureBlood', '湿气血瘀', factors),
      ...card('factorInterpretation', '理疗指数', factors),
      ...card('riskEstimate', '风险预估', ({ items }) => ({
        kind: 'values',
        values: asMaps(items).map(({ name, value }) => ({ name: text(name), value: number(value) })),
      })),
      ...['chineseMedicineAdvice', 'dietaryAdvice', 'physicalTherapyAdvice', 'sportsAdvice'].flatMap((key) =>
        card(key, '调理建议', names),
      ),
      ...texts(
        '体质说明',
        paragraphs(
          text(physique.tizhi),
          line('适应能力', physique.shiying),
          line('主要表现', physique.performance),
          line('发病倾向', physique.tend),
          line('心理特征', physique.mental),
        ),
      ),
      ...asMaps(device.lifeGuideListV2).flatMap(({ listen, instrument }) =>
        texts('音乐养生', paragraphs(line('聆听建议', listen), line('五音调养', instrument))),
      ),
      ...asMaps(device.wellnessListV2).flatMap(({ content }) => texts('日常调养', text(content))),
      ...asMaps(inner.healthPlan).flatMap((plan) => {
        const methods = readMethods(plan);
        return methods.length > 0 ? [{ title: '健康调理方案', kind: 'plan' as const, methods }] : [];
      }),
    ],
  };
}
