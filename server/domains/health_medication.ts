/*
 * Keeps medication plans for a resident's family and counts the doses taken each day. The active
 * and history lists split the same array by end date, so a plan moves to the history by itself
 * once that date has passed. `dosesOn` works out how many doses are due on a day, which `row`
 * shows and "markTaken" uses as its limit. Plans are checked by `check` before they are stored or
 * changed.
 */
import type { Int64, Json } from '../../src/app/core/utils/json_value.ts';
import { type MakeDomain, refuse, requireFields, timeText } from '../domain.ts';
import { dictionaries } from '../seeds/dictionaries.ts';
import { medicineSeeds } from '../seeds/medicines.ts';
import { type Archive, archiveOrOwn, familiesOf, memberFor, recordFor } from '../shared/families.ts';
import type { Resident, World } from '../world.ts';

interface Medicine {
  id: Int64;
  archive: Archive;
  /** The plan as the app sent it. */
  data: Json;
  /** How many doses have been taken, by day. */
  taken: Map<string, number>;
}

const dayLength = 86_400_000;

const planTexts =
  'drugName drugSpec manufacturer indication doseUnit freqCode takeTimeCodes takeMethod startDate endDate ' +
  'doctorRemark stockUnit lowStockAlertEnabled remindEnabled prescriptionUrl';

/**
 * Options are pairs of value and label. A value that is not in the dictionary is shown as it is.
 */
const label = (type: string, value: unknown) =>
  dictionaries[type]?.find((option) => option[0] === value)?.[1] ?? String(value ?? '');

/** "DAILY_2" is twice a day, "EVERY_7_DAY" once a week. */
function dosesOn(day: string, { freqCode, startDate }: Json): number {
  const [, times] = /^DAILY_(\d+)$/.exec(String(freqCode)) ?? [];
  // A code that fits neither pattern counts as one dose every day, through the defaults of 1 day
  // here and 1 time below.
  const [, days = 1] = /^EVERY_(\d+)_DAY$/.exec(String(freqCode)) ?? [];
  // Days since the start: with EVERY_7_DAY from 2024-03-01, 8 March gives 7 and one dose, 9 March
  // gives 8 and none. An unreadable start date counts as the day itself, so the difference is 0.
  const since = (Date.parse(day) - (Date.parse(String(startDate)) || Date.parse(day))) / dayLength;
  return since >= 0 && since % Number(days) === 0 ? Number(times ?? 1) : 0;
}

function seed(world: World, today: string): Medicine[] {
  // Owner and doses taken are split off, because they are not part of the plan's data.
  return medicineSeeds().map(({ owner, taken = 0, ...data }) => {
    const archive = familiesOf(world).archives.find((one) => one.data.name === owner) as Archive;
    // Defaults for seeds that leave these out. They are spread first, so a seed's own values win.
    const plan = { stockQty: 0, stockUnit: data.doseUnit, lowStockAlertEnabled: 'Y', lowStockThreshold: 3 };
    return { id: world.newId(), archive, data: { ...plan, ...data }, taken: new Map([[today, taken]]) };
  });
}

/** The medicines of a resident and their family. */
export const healthMedication: MakeDomain = (world) => {
  // Worked out at each use, so that the counts start again at 0 on a new day without any reset.
  const today = () => timeText(world.now()).slice(0, 10);
  const medicines = world.part('medicines', () => seed(world, today()));

  // Dates in this form sort as text. A plan is still active on its last day, and one without an
  // end date is never over.
  const isOver = ({ data }: Medicine) => Boolean(data.endDate) && String(data.endDate) < today();
  const medicineFor = (resident: Resident, id: unknown) =>
    recordFor(world, resident, medicines, id, '用药计划不存在');

  // The id follows the data, so that a field of the same name in the plan cannot replace it.
  const row = ({ id, data, taken }: Medicine) => ({
    ...data,
    id,
    stockUnitDictLabel: label('qz_med_dose_unit', data.stockUnit),
    todayTakenCount: taken.get(today()) ?? 0,
    todayTotalCount: dosesOn(today(), data),
    lowStockWarning:
      data.lowStockAlertEnabled === 'Y' && Number(data.stockQty) <= Number(data.lowStockThreshold),
  });

  const check = (plan: Json) => {
    requireFields(plan, { numbers: 'stockQty lowStockThreshold', texts: planTexts });
    if (!String(plan.drugName ?? '').trim()) refuse('药物名称不能为空');
    if (!String(plan.doseAmount ?? '').trim()) refuse('单次剂量不能为空');
    if (!plan.freqCode) refuse('服用频次不能为空');
  };

  return {
    calls: {
      'GET health/front/medication/activeList': ({ resident, query }) => {
        const archive = archiveOrOwn(world, resident, query.fileId);
        return medicines.filter((one) => one.archive === archive && !isOver(one)).map(row);
      },
      'GET health/front/medication/historyList': ({ resident, query }) => {
        const archive = memberFor(world, resident, query.relativeId);
        // A month counts as 30 days, so 3 months reach back 90 days from today. Without `months`
        // there is no limit.
        const days = query.months ? Number(query.months) * 30 : Number.POSITIVE_INFINITY;
        const isRecent = ({ data }: Medicine) =>
          (Date.parse(today()) - Date.parse(String(data.endDate))) / dayLength <= days;
        return medicines
          .filter((one) => one.archive === archive && isOver(one) && isRecent(one))
          .filter(({ data }) => String(data.drugName).includes(query.drugName ?? ''))
          .map(row);
      },
      'GET health/front/medication/:id': ({ resident, params }) => row(medicineFor(resident, params.id)),
      'POST health/front/medication': ({ resident, body }) => {
        const { relativeId, ...data } = body;
        check(data);
        const archive = memberFor(world, resident, relativeId);
        medicines.push({ id: world.newId(), archive, data, taken: new Map() });
      },
      'PUT health/front/medication': ({ resident, body }) => {
        // `id` and `relativeId` are kept out of the data, and the plan stays in the archive it was
        // made for.
        const { id, relativeId, ...data } = body;
        const medicine = medicineFor(resident, id);
        check(data);
        // Runs only after the check, so a refused change leaves the plan untouched. Optional
        // fields that were not sent keep their old values.
        Object.assign(medicine.data, data);
      },
      'POST health/front/medication/markTaken': ({ resident, body }) => {
        requireFields(body, { numbers: 'medicationId' });
        const { data, taken } = medicineFor(resident, body.medicationId);
        const count = (taken.get(today()) ?? 0) + 1;
        // The count includes this dose: with DAILY_2 the third is refused, and on a day with no
        // dose due even the first.
        if (count > dosesOn(today(), data)) refuse('今天的药已经服完了');
        taken.set(today(), count);
        // Stock of 10 and a dose of 2 leave 8, and stock does not fall below 0. A dose that is not
        // a number takes nothing off.
        data.stockQty = Math.max(0, Number(data.stockQty) - (Number(data.doseAmount) || 0));
      },
    },
  };
};
