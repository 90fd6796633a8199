import type { Int64 } from '../../src/app/core/utils/json_value.ts';
import type { World } from '../world.ts';
import type { Archive } from './families.ts';
import { type Measure, type Measurement, measurementsOf } from './measurements.ts';

interface Limit {
  of: Measure;
  isOut: (value: number) => boolean;
  name: string;
  message: string;
  advice: string;
}

const limits: Limit[] = [
  {
    of: 'sbp',
    // 135, not 140: the limit for measurements at home is lower than at the doctor's.
    isOut: (value) => value >= 135,
    name: '血压',
    message: '血压偏高',
    advice: '请安静休息 15 分钟后复测；若仍偏高，请按医嘱服药并联系家庭医生。',
  },
  {
    of: 'heartRate',
    isOut: (value) => value > 100 || value < 50,
    name: '心率',
    message: '心率异常',
    advice: '请停下活动坐一会儿再测；伴有胸闷、头晕时请及时就医。',
  },
  {
    of: 'oxygen',
    isOut: (value) => value < 94,
    name: '血氧',
    message: '血氧偏低',
    advice: '请保持通风、放慢呼吸后复测；持续偏低请及时就医。',
  },
  {
    of: 'sugarAfter',
    isOut: (value) => value > 11.1,
    name: '餐后血糖',
    message: '餐后血糖偏高',
    advice: '请记录饮食，餐后散步 30 分钟，两小时后复测。',
  },
  {
    of: 'temperature',
    isOut: (value) => value >= 37.3,
    name: '体温',
    message: '体温偏高',
    advice: '请多喝水、注意休息，每四小时测一次体温。',
  },
];

export interface Warning {
  id: Int64;
  measurement: Measurement;
  limit: Limit;
  state: 'NEW' | 'SURE' | 'END';
}

const day = 86_400_000;

/**
 * The values out of range in somebody's measurements, newest first. After a day a warning counts as seen by the
 * family's doctor, after three days as closed.
 */
export function warningsOf(world: World, archive: Archive): Warning[] {
  return measurementsOf(world)
    .filter((one) => one.archive === archive)
    .flatMap((measurement) => {
      const limit = limits.find(({ of, isOut }) => isOut(measurement.values[of] ?? Number.NaN));
      const age = world.now() - measurement.time;
      const state: Warning['state'] = age < day ? 'NEW' : age < 3 * day ? 'SURE' : 'END';
      return limit ? [{ id: measurement.id, measurement, limit, state }] : [];
    })
    .reverse();
}
