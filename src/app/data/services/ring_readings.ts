import { dayText, today } from '@/app/core/utils/days';
import { DioHttp } from '@/app/core/utils/dio_http';
import { asMap, encodeJson, type Int64, type Json } from '@/app/core/utils/json_value';
import { readDate, readJson } from '@/app/core/utils/readers';
import { wait } from '@/platform/clock';
import { preferences } from '@/platform/preferences';
import type { RingProductPlugin } from '@/ring_product_plugin/ring_product_plugin';
import type { BluetoothDevice } from '@/ring_product_plugin/ring_product_plugin_data_type';
import { printDebug, printSkipped } from './logger_service';

/** What `queryDeviceHealthData` calls the records that are uploaded. */
const recordTypes = { heartRate: 2, bloodPressure: 3, combined: 4 } as const;

/** The temperature that the ring reports when it hasn't measured one. */
const notMeasured = 0.15;

const twoHours = 7_200_000;

const stepsKey = 'dfu_steps';
/** The readings that were uploaded last, with the address of their ring. */
const uploadedKey = 'dfu_uploaded';
/** What the ring had stored when it was bound. */
const formerKey = 'dfu_former';

interface Timed {
  startTimeStamp: number;
}
const timeOf = (record?: Timed) => readDate(record?.startTimeStamp)?.getTime() ?? 0;

/** The server expects a fraction even in whole numbers: "5.0". */
const realText = (value: number) => (Number.isInteger(value) ? value.toFixed(1) : String(value));

type LatestRecords = Awaited<ReturnType<RingReadings['readLatest']>>;

/** Reads what the smart ring has measured, and uploads what is new. `DfuService` decides when, and for whom. */
export class RingReadings {
  #ring: RingProductPlugin;
  /** The ring only reports steps while its wearer walks, so they may be yesterday's, or from before a restart. */
  #steps?: Json;

  constructor(ring: RingProductPlugin) {
    this.#ring = ring;
  }

  /** Call this when the ring reports steps. It does so by itself, while all other readings have to be asked for. */
  noteSteps({ step }: Json) {
    this.#steps = { count: step, day: dayText(today()) };
  }

  forgetSteps() {
    this.#steps = undefined;
    preferences.remove(stepsKey);
  }

  /** Call this when a ring is bound: what it has stored so far may be from whoever wore it before. */
  async leaveOutStored() {
    preferences.remove(formerKey);
    // The ring needs a moment after connecting.
    await wait(1000);
    const stored = Object.values(recordTypes).map((type) => this.latestRecord(type));
    preferences.set(formerKey, encodeJson(await Promise.all(stored)));
  }

  /**
   * The latest record of each kind that the ring has stored, except those that are hours older than the newest. They are
   * uploaded with one time for all: after the ring was taken off, an old pulse would pass for a new one.
   */
  async readLatest() {
    const [combined, bloodPressure, heartRate] = await Promise.all([
      this.latestRecord(recordTypes.combined),
      this.latestRecord(recordTypes.bloodPressure),
      this.latestRecord(recordTypes.heartRate),
    ]);
    const [newest] = [combined, bloodPressure, heartRate].sort((a, b) => timeOf(b) - timeOf(a));
    const isOld = (record?: Timed) => timeOf(newest) - timeOf(record) > twoHours;
    return {
      // Without a time, the last pulse of a ring that was taken off hours ago could pass for a new one.
      startTime: (combined && isOld(combined) ? newest : combined)?.startTimeStamp ?? 0,
      combined: isOld(combined) ? undefined : combined,
      bloodPressure: isOld(bloodPressure) ? undefined : bloodPressure,
      heartRate: isOld(heartRate) ? undefined : heartRate,
    };
  }

  private async latestRecord<Type extends number>(type: Type) {
    try {
      const { data } = await this.#ring.HealthData.queryDeviceHealthData(type);
      printDebug(`queryDeviceHealthData type=${type} records=${data.length}`);
      const latest = data.at(-1);
      return latest && preferences.get(formerKey)?.includes(encodeJson(latest)) ? undefined : latest;
    } catch (error) {
      printSkipped(`queryDeviceHealthData type=${type}`, error);
      return undefined;
    }
  }

  /** Uploads this ring's records and today's steps. They are filed under the family member, or 0 for the resident. */
  async upload(records: LatestRecords, { macAddress }: BluetoothDevice, relativeId: Int64) {
    const { startTime, combined, bloodPressure, heartRate } = records;
    if (!combined && !bloodPressure && !heartRate) return;
    this.#steps ??= asMap(readJson(preferences.get(stepsKey) ?? ''));
    const readings = encodeJson([macAddress, combined, bloodPressure, heartRate, this.#steps.count]);
    // A ring that nobody wears keeps returning its last readings. Don't upload them again.
    if (readings === preferences.get(uploadedKey)) return;
    const hasTemperature = combined && combined.temperature !== notMeasured;
    const data = {
      imei: macAddress.trim(),
      relativeId,
      startTime,
      heartRate: heartRate?.heartRate ?? 0,
      oxygen: combined?.bloodOxygen ?? 0,
      dbp: bloodPressure?.diastolicBloodPressure ?? 0,
      sbp: bloodPressure?.systolicBloodPressure ?? 0,
      bloodSugar: combined ? realText(combined.bloodGlucose) : '0',
      temperature: hasTemperature ? realText(combined.temperature) : '0',
      pedometer: String((this.#steps.day === dayText(today()) && this.#steps.count) || 0),
    };
    preferences.set(stepsKey, encodeJson(this.#steps));
    await DioHttp.post('health/front/health/data/upload', { data });
    preferences.set(uploadedKey, readings);
  }
}
