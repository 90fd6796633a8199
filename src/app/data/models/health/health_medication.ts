import { trimZeros } from '@/app/core/utils/common';
import { daysBetween, today } from '@/app/core/utils/days';
import type { Json } from '@/app/core/utils/json_value';
import {
  countRule,
  intRule,
  type Model,
  model,
  readDate,
  realRule,
  textRule,
} from '@/app/core/utils/readers';

const text = textRule({ pick: 'filled' });
const textOr = (fallback: string) => textRule({ pick: 'filled', fallback });
const id = intRule({ pick: 'readable' });
const count = countRule({ pick: 'readable' });
const countOr = (fallback: number) => countRule({ pick: 'readable', fallback });
const real = realRule({ pick: 'readable' });
const day =
  (...keys: string[]) =>
  (json: Json) =>
    text(...keys)(json).slice(0, 10);

const yes = ['true', '1', 'y', 'yes'];
const no = ['false', '0', 'n', 'no'];
/** Reads a boolean from the first key that has one; false if none has. */
const flag =
  (...keys: string[]) =>
  (json: Json) => {
    const words = keys.map((key) => String(json[key] ?? '').toLowerCase());
    return yes.includes(words.find((word) => yes.includes(word) || no.includes(word)) ?? '');
  };

function frequencyDays(json: Json): number {
  const code = text('freqCode', 'frequencyCode')(json);
  if (['DAILY', 'DAY', 'EVERY_DAY'].includes(code)) return 1;
  const [, days] = /EVERY_(\d+)_DAY/.exec(code) ?? [];
  return days ? Number(days) : countOr(1)('frequencyDays', 'frequencyDay')(json);
}

function images(json: Json): string[] {
  const keys = [
    'prescriptionImages',
    'prescriptionUrls',
    'imageUrls',
    'prescriptionUrl',
    'prescriptionImage',
    'imageUrl',
  ];
  const value = keys.map((key) => json[key]).find((one) => Array.isArray(one) || String(one ?? '').trim());
  const list = Array.isArray(value) ? value : String(value ?? '').split(',');
  return list.map((address) => String(address ?? '').trim()).filter(Boolean);
}

/** A medicine that somebody takes, or took: how much, when, and what is left of it. */
export const HealthMedicationModel = model(
  {
    id: id('id', 'medicationId'),
    drugName: text('drugName', 'medicineName', 'medicationName', 'name'),
    dosePlanSummary: text('dosePlanSummary', 'planSummary', 'usageSummary', 'takePlan'),
    stockQty: real('stockQty', 'stockQuantity', 'remainStock', 'currentStock'),
    stockUnit: textOr('片')('stockUnit', 'unit'),
    stockUnitDictLabel: text(
      'stockUnitDictLabel',
      'stockUnitLabel',
      'unitDictLabel',
      'unitLabel',
      'dictLabel',
    ),
    stockDisplayText: text('stockDisplayText'),
    todayTakenCount: count('todayTakenCount', 'takenCount'),
    todayTotalCount: count('todayTotalCount', 'totalCount'),
    lowStockAlertEnabled: flag('lowStockAlertEnabled', 'lowStockAlert', 'stockAlertEnabled'),
    lowStockThreshold: realRule({ pick: 'readable', fallback: 3 })('lowStockThreshold', 'stockThreshold'),
    totalTakenDays: count('totalTakenDays', 'takenDays'),
    lowStockWarning: flag('lowStockWarning', 'stockWarning'),
    startDate: day('startDate', 'beginDate'),
    endDate: day('endDate', 'actualEndDate', 'finishDate'),
    drugSpec: text('drugSpec', 'specification', 'spec'),
    manufacturer: text('manufacturer', 'factory', 'producer'),
    indication: text('indication', 'symptom', 'disease'),
    // "1.00" is easily read as 100.
    doseAmount: (json) => trimZeros(text('doseAmount', 'doseQty', 'singleDose', 'dose')(json)),
    doseUnit: textOr('片')('doseUnit'),
    freqCode: text('freqCode', 'frequencyCode'),
    frequencyDays,
    freqTimes: countOr(1)('freqTimes', 'frequencyTimes', 'timesPerDay'),
    takeTimeCodes: text('takeTimeCodes', 'takeTime', 'mealTime'),
    takeMethod: text('takeMethod', 'usageMethod'),
    doctorRemark: text('doctorRemark', 'remark'),
    prescriptionImages: images,
  },
  {
    get displayStockUnit() {
      return this.stockUnitDictLabel.trim() || this.stockUnit;
    },
    get shortStockText() {
      return this.stockDisplayText || `剩余${this.stockQty}${this.displayStockUnit}`;
    },
    get displayPlan() {
      const parts = [
        this.doseAmount.trim() && `每次${this.doseAmount}${this.doseUnit}`,
        this.freqTimes > 0 && `每${this.frequencyDays}日${this.freqTimes}次`,
        this.takeTimeCodes,
      ];
      return this.dosePlanSummary || parts.filter(Boolean).join('，') || '暂无服用方案';
    },
    /** False between doses that are several days apart, and before `startDate`. */
    get isDueToday() {
      const start = readDate(this.startDate);
      if (this.todayTotalCount > 0 || !start) return true;
      const days = daysBetween(start, today());
      return days >= 0 && days % Math.max(1, this.frequencyDays) === 0;
    },
    get displayTakenDays() {
      const [start, end] = [readDate(this.startDate), readDate(this.endDate)];
      if (this.totalTakenDays > 0 || !start || !end) return this.totalTakenDays;
      return Math.max(0, daysBetween(start, end) + 1);
    },
  },
);
export type HealthMedicationModel = Model<typeof HealthMedicationModel>;
