import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { ensureDone, ensureSent } from '@/app/core/utils/ensure_done';
import { getWholeList } from '@/app/core/utils/get_whole_list';
import { asMap, asMaps, type Int64, isMap, type Json } from '@/app/core/utils/json_value';
import type { PageOfRows } from '@/app/core/utils/paged_list';
import { deviceName, HealthCabinModel } from '@/app/data/models/health/health_cabin';
import {
  HealthDeviceCategoryModel,
  HealthDeviceProductModel,
  offered,
} from '@/app/data/models/health/health_device_category';
import { boundDevice } from '@/app/data/models/health/health_device_item';
import { HealthSelfExamDetailModel } from '@/app/data/models/health/health_self_exam_detail';
import {
  HealthSelfExamRecordModel,
  type SelfExam,
  selfExams,
} from '@/app/data/models/health/health_self_exam_record';
import { pageOfRecords, type ResponseModel, rowsIn } from '@/app/data/models/response_model';
import { ifGiven } from './health';

const loading = { loading: true };

const read = async (path: string, queryParameters: Json = {}) =>
  requireSignIn(await DioHttp.get(path, { queryParameters }));

// Wearable devices

/** The devices bound to an archive, as the server describes them. */
export async function getWearableHealthDevices(fileId?: Int64): Promise<Json[]> {
  const { rows, data } = await read('health/healthDevice/list', { fileId: ifGiven(fileId) });
  return asMaps(rows ?? data);
}

export async function getHealthDeviceCategoryTree() {
  const { data, rows } = await read('health/front/deviceCategory/tree');
  const categories = asMaps(data ?? rows).map(HealthDeviceCategoryModel.fromJson);
  return offered(categories, ({ categoryName }) => categoryName);
}

export async function getHealthDeviceProducts(categoryId: Int64) {
  const { data, rows } = await read('health/front/deviceCategory/products', { categoryId });
  const products = asMaps(data ?? rows).map(HealthDeviceProductModel.fromJson);
  return offered(products, ({ productName }) => productName);
}

interface WearableBinding {
  deviceCode: string;
  fileId?: Int64;
  name?: string;
  categoryId?: Int64;
  productId?: Int64;
}

/**
 * Resolves with the response envelope. With `allowBusinessError` that may be a refusal, for example because the device
 * belongs to somebody else. If the response is lost, the archive's device list shows whether the device was bound:
 * binding it once more could be refused.
 */
export async function bindWearableHealthDevice(
  { deviceCode, fileId, name, categoryId, productId }: WearableBinding,
  { allowBusinessError = false } = {},
): Promise<Pick<ResponseModel, 'code' | 'msg' | 'data'>> {
  let reply = { code: 200, msg: '' };
  await ensureDone(
    async () => {
      reply = await DioHttp.post('health/healthDevice/insertQztHealthDevice', {
        data: {
          deviceCode,
          type: 0,
          fileId: ifGiven(fileId),
          name,
          categoryId: ifGiven(categoryId),
          productId: ifGiven(productId),
        },
        extra: { ...loading, allowBusinessError },
      });
    },
    async () =>
      (await getWearableHealthDevices(fileId)).some((row) => boundDevice(row).deviceCode === deviceCode),
  );
  return reply;
}

/** Only tells the server. For the smart ring, call `DfuService.releaseUnbound` afterwards, which disconnects it. */
export const unbindWearableHealthDevice = (deviceCode: string, fileId: Int64) =>
  DioHttp.delete('health/healthDevice/unbind', { queryParameters: { deviceCode, fileId }, extra: loading });

/** The reports of pulse measurements, newest first, as the server describes them. */
export async function getHealthDeviceReports(fileId?: Int64): Promise<Json[]> {
  const { rows, data } = await getWholeList('health/front/device/report/list', { fileId: ifGiven(fileId) });
  return asMaps(Array.isArray(rows) ? rows : rowsIn(data));
}

/** Registers a pulse measurement; resolves with the response, in which `data` or `rows` has the new report's id. */
export const startHealthDeviceReport = (fileId: Int64, deviceCode: string) =>
  DioHttp.post('health/front/device/report/start', { data: { fileId, deviceCode } });

/** `part` is 0 for the left hand and 1 for the right. */
export const uploadHealthDeviceReportPart = (id: Int64, part: number, pulseData: object) =>
  DioHttp.post('health/front/device/report/part', { data: { id, part, pulseData } });

/** Makes the server generate the report from the uploaded parts. */
export const generateHealthDeviceReport = (id: Int64) =>
  DioHttp.post(`health/front/device/report/generate/${id}`);

export async function getHealthDeviceReportDetail(id: Int64): Promise<Json> {
  const { data, rows } = await read(`health/front/device/report/${id}`);
  return isMap(data) ? data : asMap(rows);
}

/** The name of the instrument whose code was scanned; empty if the server doesn't know it. */
export async function getHealthDeviceNameBySign(sign: string): Promise<string> {
  const { data, rows } = await read('health/front/device/getBySign', { sign });
  return deviceName(data ?? rows);
}

// Home devices, bound by serial number

export const bindHomeHealthDevice = (deviceSn: string) =>
  ensureSent(() =>
    DioHttp.get('health/binding/bind', {
      queryParameters: { deviceSn },
      extra: { ...loading, changesData: true },
    }),
  );

export async function getHomeHealthDeviceDetail(id: Int64): Promise<Json> {
  return asMap((await read('health/healthDevice/selectQztHealthDeviceById', { id })).data);
}

/** Resolves with the response envelope, even if the server refuses. */
export const unbindHomeHealthDevice = (bindingId: Int64) =>
  DioHttp.get(`health/binding/unbind/${bindingId}`, {
    extra: { ...loading, changesData: true, allowBusinessError: true },
  });

// Health cabins

export const getHealthCabinDetail = async (cabinCode: string) =>
  HealthCabinModel.fromJson((await read('health/front/cabin/getByCode', { cabinCode })).data);

export const bindHealthCabin = (cabinCode: string, fileId: Int64) =>
  ensureSent(() => DioHttp.put('health/front/file/bindCabin', { queryParameters: { cabinCode, fileId } }));

// Self-exams

const uploads = { eye: 'uploadEyeImage', face: 'uploadFaceImage', tongue: 'uploadTongueImage' };

/** Has the server assess an uploaded photo; resolves with the result. */
export async function submitSelfExamImage(exam: SelfExam, fileUrl: string): Promise<unknown> {
  const path = `tcm/ai/assess/${uploads[exam]}`;
  return (await DioHttp.post(path, { queryParameters: { fileUrl }, extra: loading })).data;
}

export async function getSelfExamRecordList(
  exam: SelfExam,
  pageNum: number,
  uid: Int64,
): Promise<PageOfRows<HealthSelfExamRecordModel>> {
  const query = { uid, type: selfExams[exam].number, pageNum, pageSize: 10 };
  return pageOfRecords(await read('tcm/ai/assess/getTcmByUser', query), HealthSelfExamRecordModel.of(exam));
}

export async function getSelfExamRecordDetail(id: Int64) {
  const data = asMap((await read('tcm/ai/assess/getById', { id: String(id) })).data);
  return HealthSelfExamDetailModel.fromJson(isMap(data.report) ? data.report : data);
}
