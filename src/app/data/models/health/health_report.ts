import { isMap, type Json } from '@/app/core/utils/json_value';
import { type Model, model } from '@/app/core/utils/readers';
import { id, text, textOr } from './health_readers';

const addressKeys = ['url', 'fileUrl', 'imageUrl', 'imgUrl', 'path'];
const addressOf = (value: unknown) => text(...addressKeys)(isMap(value) ? value : { url: value });

const fileKeys = [
  'fileUrls',
  'fileUrl',
  'urls',
  'images',
  'imgUrls',
  'pictureUrls',
  'qzReportDetails',
  'reportDetails',
  'detailList',
  'files',
];

/** The files under the first key that has a list, even an empty one, or that names a file. */
function fileUrls(json: Json): string[] {
  for (const key of fileKeys) {
    const value = json[key];
    const parts = typeof value === 'string' ? value.split(',') : [value].flat();
    const found = parts.map(addressOf).filter(Boolean);
    if (Array.isArray(value) || found.length > 0) return found;
  }
  return [];
}

/** The report of a medical check-up, as pictures that a resident has uploaded. */
export const HealthReportModel = model(
  {
    id: id('id', 'reportId', 'healthReportId'),
    title: textOr('体检报告')('title', 'reportTitle', 'reportName', 'name'),
    fileUrls,
    reportDate: text('reportDate', 'checkDate', 'examDate', 'date'),
    createTime: text('createTime', 'createdTime', 'createDate', 'uploadTime'),
    organizationName: text('organizationName', 'orgName', 'hospitalName', 'institutionName', 'agencyName'),
  },
  {
    get displayDate() {
      return (this.reportDate || this.createTime).slice(0, 10) || '--';
    },
  },
);
export type HealthReportModel = Model<typeof HealthReportModel>;
