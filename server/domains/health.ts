/*
 * Takes one reading from a health device, checks the form of its fields and stores it as a
 * measurement of the person who wears the device. All checks come before addMeasurement, so a
 * malformed reading leaves nothing behind.
 */
import { type MakeDomain, refuse } from '../domain.ts';
import { memberFor } from '../shared/families.ts';
import { addMeasurement } from '../shared/measurements.ts';

const counts = ['relativeId', 'startTime', 'heartRate', 'oxygen', 'dbp', 'sbp'];
const decimalTexts = ['bloodSugar', 'temperature', 'pedometer'];
/**
 * The two checks are opposites in type: 72 is a count but "72" and 72.5 are not, while "36.5" is a
 * decimal text but the number 36.5 is not. Neither accepts a minus sign or a missing value.
 */
const isCount = (value: unknown) => typeof value !== 'string' && /^\d+$/.test(String(value));
const isDecimalText = (value: unknown) => typeof value === 'string' && /^\d+(\.\d+)?$/.test(value);

/** What residents' health devices measure. */
export const health: MakeDomain = (world) => ({
  calls: {
    'POST health/front/health/data/upload': ({ body, resident }) => {
      if (typeof body.imei !== 'string' || !body.imei.trim()) refuse('设备编码不能为空');
      const isRead = counts.every((key) => isCount(body[key]));
      if (!isRead || !decimalTexts.every((key) => isDecimalText(body[key]))) refuse('健康数据格式不正确');
      // `relativeId` is 0 if the resident wears the ring, else the id of the relation to the person who does.
      addMeasurement(world, memberFor(world, resident, body.relativeId), 'ring', {
        heartRate: Number(body.heartRate),
        oxygen: Number(body.oxygen),
        sbp: Number(body.sbp),
        dbp: Number(body.dbp),
        sugarAfter: Number(body.bloodSugar),
        temperature: Number(body.temperature),
        steps: Number(body.pedometer),
      });
    },
  },
});
