import { localTimeText } from '@/app/core/utils/common';
import { dayText } from '@/app/core/utils/days';
import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { ensureSent } from '@/app/core/utils/ensure_done';
import { getWholeList } from '@/app/core/utils/get_whole_list';
import { asMap, asMaps, type Int64, isMap, type Json } from '@/app/core/utils/json_value';
import { HealthAssessModel } from '@/app/data/models/health/health_assess';
import { HealthReportModel } from '@/app/data/models/health/health_report';
import { HealthSignModel } from '@/app/data/models/health/health_sign';
import { HealthTaskModel, type HealthTaskSection } from '@/app/data/models/health/health_task';
import {
  HealthWesternCheckDetailModel,
  HealthWesternCheckRecordModel,
} from '@/app/data/models/health/health_western_check';
import { pageOfRecords } from '@/app/data/models/response_model';
import { clock } from '@/platform/clock';
import { ifGiven, memberId } from './health';

const loading = { loading: true };

const read = async (path: string, queryParameters: Json = {}, extra = {}) =>
  requireSignIn(await DioHttp.get(path, { queryParameters, extra }));

// Assessments and vital signs. Without a relation they are the resident's own.

export const getHealthAssessRecords = async (pageNum: number, relationId: Int64 = 0) =>
  pageOfRecords(
    await read('health/front/assess/list', { pageNum, pageSize: 10, relationId: memberId(relationId) }),
    HealthAssessModel,
  );

/** The latest assessment. */
export const getHealthAssessInfo = async (relationId: Int64 = 0) =>
  HealthAssessModel.fromJson(
    (await read('health/front/assess/getCreateAssess', { relationId: memberId(relationId) })).data,
  );

export const getHealthAssessDetail = async (id: Int64) =>
  HealthAssessModel.fromJson((await read(`health/front/assess/${id}`)).data);

/** The latest vital signs. */
export const getHealthSignInfo = async (relationId: Int64 = 0) =>
  HealthSignModel.fromJson(
    (await read('health/front/sign/getSignInfo', { relationId: memberId(relationId) })).data,
  );

export const getHealthSignRecordDetail = async (id: Int64) =>
  HealthSignModel.fromJson((await read(`health/front/sign/getSign/${id}`)).data);

/** All vital signs at once, not in pages. */
export const getHealthSignRecords = async (relationId: Int64 = 0) =>
  pageOfRecords(
    await getWholeList('health/front/sign/getSign', { relationId: memberId(relationId) }),
    HealthSignModel,
  ).rows;

// 五运六气

const movements = 'velmora-langchain4j/api/Movements5';

export async function getYunqiChart(birthday: string): Promise<Json> {
  const { data, rows } = await read(`${movements}/chart`, {
    year: new Date(clock.now()).getFullYear(),
    birthday,
  });
  return asMap(data ?? rows);
}

const readMovements = (part: string) => async (birthday: string, birthdayDetails: string) => {
  const query = { birthday, birthdayDetails: birthdayDetails.trim() || undefined };
  const { data, rows } = await read(`${movements}/${part}`, query);
  return data ?? rows;
};
export const getYunqiConstitution = readMovements('constitution');
export const getYunqiRegulation = readMovements('regulation');

// Uploaded reports and western check-ups lie in one list.

const readReports = (pageNum: number, relationId: Int64, more: Json = {}) =>
  read('health/front/report/list', {
    relationId: memberId(relationId),
    ...more,
    pageNum: String(pageNum),
    pageSize: '10',
  });

export const getHealthReportRecords = async (pageNum: number, relationId: Int64 = 0, title = '') =>
  pageOfRecords(await readReports(pageNum, relationId, { title: title.trim() }), HealthReportModel);

export const getWesternCheckRecordList = async (pageNum: number, relationId: Int64 = 0) =>
  pageOfRecords(await readReports(pageNum, relationId), HealthWesternCheckRecordModel);

export const getHealthReportDetail = async (id: Int64) =>
  HealthReportModel.fromJson((await read(`health/front/report/getInfo/${id}`)).data);

export const getWesternCheckDetailById = async (id: string) =>
  HealthWesternCheckDetailModel.fromJson((await read(`health/front/report/getInfo/${id}`)).data);

export interface NewHealthReport {
  /** The family member whose report it is; left out for the resident. */
  relationId?: Int64;
  fileUrls: string[];
  title: string;
  reportDate: Date;
  organizationName?: string;
}

export const addHealthReport = ({
  relationId = 0,
  fileUrls,
  title,
  reportDate,
  organizationName,
}: NewHealthReport) =>
  DioHttp.post('health/front/report/add', {
    data: {
      relationId: ifGiven(relationId),
      fileUrls,
      title: title.trim(),
      reportDate: `${dayText(reportDate)} 00:00:00`,
      organizationName: organizationName?.trim() || undefined,
    },
    extra: loading,
  });

// Daily health tasks

/** The plan of that day. */
export async function getHealthTaskPage(day: Date, relationId: Int64 = 0): Promise<HealthTaskModel> {
  const data = { createDate: localTimeText(day), relationId: ifGiven(relationId) };
  const reply = requireSignIn(
    await DioHttp.post('health/front/task/index/finish', { data, extra: { onlyReads: true } }),
  );
  const plan = asMap(reply.data);
  return HealthTaskModel.fromJson(isMap(plan.data) ? plan.data : plan);
}

export const editHealthTaskStatus = (healthTaskId: Int64, section: HealthTaskSection) =>
  ensureSent(() =>
    DioHttp.post('health/front/task/index/editStatus', {
      data: { healthTaskId, healthTaskName: section, status: '1' },
      extra: loading,
    }),
  );

export const closeTodayHealthTask = () =>
  ensureSent(() =>
    DioHttp.get('health/front/task/index/delStatus', { extra: { ...loading, changesData: true } }),
  );

// Geofence

/** Undefined when the member has none. */
export async function getGeofenceDetail(relationId: Int64 = 0): Promise<Json | undefined> {
  const { data, rows } = await read(
    'health/iot/app/fence/relative',
    { relativeId: memberId(relationId) },
    loading,
  );
  return asMaps(data)[0] ?? asMaps(rows)[0] ?? (isMap(data) ? data : undefined);
}

export interface Geofence {
  relationId: Int64;
  latitude: number;
  longitude: number;
  /** In metres. */
  radius: number;
}

const fenceBody = ({ relationId, latitude, longitude, radius }: Geofence) => ({
  relativeId: ifGiven(relationId),
  centerLongitude: longitude,
  centerLatitude: latitude,
  radius: Math.round(radius),
});

export const createGeofence = (fence: Geofence) =>
  DioHttp.post('health/iot/app/fence', { data: fenceBody(fence), extra: loading });

export const updateGeofence = (id: Int64, fence: Geofence) =>
  ensureSent(() =>
    DioHttp.put('health/iot/app/fence', { data: { id, ...fenceBody(fence) }, extra: loading }),
  );
