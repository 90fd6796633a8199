import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { ensureSent } from '@/app/core/utils/ensure_done';
import { getWholeList } from '@/app/core/utils/get_whole_list';
import type { Int64, Json } from '@/app/core/utils/json_value';
import { HealthMedicationModel } from '@/app/data/models/health/health_medication';
import { pageOfRecords } from '@/app/data/models/response_model';
import { ifGiven } from './health';

const path = 'health/front/medication';
const extra = { loading: true };

const readList = async (list: string, queryParameters: Json) =>
  pageOfRecords(await getWholeList(`${path}/${list}`, queryParameters), HealthMedicationModel).rows;

/** The medicines that a family member takes at present. Without `fileId`, the resident's own. */
export const getHealthMedicationActiveList = (fileId: Int64 = 0) =>
  readList('activeList', { fileId: ifGiven(fileId) });

/** The medicines that were taken within the last `months` months; 0 for all. */
export const getHealthMedicationHistoryList = (drugName = '', months = 0, relativeId: Int64 = 0) =>
  readList('historyList', {
    relativeId: ifGiven(relativeId),
    drugName: drugName.trim() || undefined,
    months: months > 0 ? months : undefined,
  });

export async function getHealthMedicationDetail(id: Int64): Promise<HealthMedicationModel> {
  const { data } = requireSignIn(await DioHttp.get(`${path}/${id}`, { extra }));
  return HealthMedicationModel.fromJson(data);
}

/** What the medication form sends. */
export interface MedicationBody {
  /** Only set when an existing medicine is changed. */
  id?: Int64;
  relativeId?: string;
  drugName: string;
  drugSpec: string;
  manufacturer: string;
  indication: string;
  /** A text if it isn't a number, such as "1/2". */
  doseAmount: number | string;
  doseUnit: string;
  freqCode: string;
  takeTimeCodes: string;
  takeMethod: string;
  startDate: string;
  endDate: string;
  doctorRemark: string;
  stockQty: number;
  stockUnit: string;
  lowStockAlertEnabled: 'Y' | 'N';
  lowStockThreshold: number;
  remindEnabled: 'N';
  prescriptionUrl: string;
}

export const createHealthMedication = (data: MedicationBody) => DioHttp.post(path, { data, extra });

export const updateHealthMedication = (data: MedicationBody) =>
  ensureSent(() => DioHttp.put(path, { data, extra }));

/** Records that one of today's doses has been taken. */
export const markHealthMedicationTaken = (medicationId: Int64) =>
  DioHttp.post(`${path}/markTaken`, { data: { medicationId }, extra });
