import type { Json } from '../../src/app/core/utils/json_value.ts';
import { type MakeDomain, refuse } from '../domain.ts';
import type { Resident, World } from '../world.ts';

interface Reading {
  /** Whose phone sent it. */
  resident: Resident;
  /** The family member who was measured; 0 is the resident. */
  relativeId: unknown;
  values: Json;
}

export const readingsOf = (world: World): Reading[] => world.part('readings', () => []);

const counts = ['relativeId', 'startTime', 'heartRate', 'oxygen', 'dbp', 'sbp'];
const decimalTexts = ['bloodSugar', 'temperature', 'pedometer'];
const isCount = (value: unknown) => typeof value !== 'string' && /^\d+$/.test(String(value));
const isDecimalText = (value: unknown) => typeof value === 'string' && /^\d+(\.\d+)?$/.test(value);

/** What residents' health devices measure. */
export const health: MakeDomain = (world) => ({
  calls: {
    'POST health/front/health/data/upload': ({ body, resident }) => {
      if (typeof body.imei !== 'string' || !body.imei.trim()) refuse('设备编码不能为空');
      const isRead = counts.every((key) => isCount(body[key]));
      if (!isRead || !decimalTexts.every((key) => isDecimalText(body[key]))) refuse('健康数据格式不正确');
      readingsOf(world).push({ resident, relativeId: body.relativeId, values: body });
    },
  },
});
