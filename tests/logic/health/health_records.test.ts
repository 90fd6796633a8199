import { expect, test } from 'vitest';
import { HealthArchiveModel } from '@/app/data/models/health/health_archive';
import { HealthAssessModel } from '@/app/data/models/health/health_assess';
import { HealthCabinModel } from '@/app/data/models/health/health_cabin';
import { HealthDeviceCategoryModel } from '@/app/data/models/health/health_device_category';
import { HealthHomeDataModel } from '@/app/data/models/health/health_home_data_model';
import { HealthMedicationModel } from '@/app/data/models/health/health_medication';
import { HealthRelationModel } from '@/app/data/models/health/health_relation_model';
import { HealthReportModel } from '@/app/data/models/health/health_report';
import { HealthSelfExamDetailModel } from '@/app/data/models/health/health_self_exam_detail';
import { HealthSelfExamRecordModel } from '@/app/data/models/health/health_self_exam_record';
import { HealthSignModel } from '@/app/data/models/health/health_sign';
import { HealthTaskModel, updateTaskStatus } from '@/app/data/models/health/health_task';
import { HealthWarningRecordModel } from '@/app/data/models/health/health_warning_record';
import {
  HealthWesternCheckDetailModel,
  HealthWesternCommonItem,
} from '@/app/data/models/health/health_western_check';
import { positionIn } from '@/app/modules/health/home/controllers/health_warning_records_controller';
import { time } from '../time.ts';

test.each([
  [
    'a relation named by its relationship, with ids in several forms',
    HealthRelationModel,
    { relationship: '母亲', name: '王芳', relativeId: 'abc', id: '5', fileId: 7.6 },
    { name: '母亲', relationId: 5, fileId: 8 },
  ],
  [
    'measured values, with "--" for the missing ones',
    HealthHomeDataModel,
    { signPressHigh: 128.6, signPressLow: 'null', signGluBefore: '5.6', steps: ' ' },
    { healthScore: 0, values: { bloodPressure: '129/--', bloodSugar: '5.6', steps: '--' } },
  ],
  [
    'zeros as missing values, as rings send them, except for steps',
    HealthHomeDataModel,
    {
      signPressHigh: 0,
      signPressLow: '0',
      signGluAfter: '0.0',
      signGluBefore: 5.6,
      signHeartRate: 0,
      steps: 0,
    },
    { values: { bloodPressure: '--', bloodSugar: '5.6', heartRate: '--', steps: '0' } },
  ],
  [
    'an archive whose texts came in quotes',
    HealthArchiveModel,
    { id: 'x', fileId: 9, uerid: 4, name: ' "周慧琴" ', height: '170.5', age: '31.0', sex: 0 },
    { fileId: 9, userId: 4, name: '周慧琴', height: 170.5, age: undefined, sex: '0' },
  ],
  [
    'a warning without a title, named after what was measured',
    HealthWarningRecordModel,
    { signName: '血压', content: '血压异常', warnTime: '2024-05-06 07:08:09' },
    { title: '血压异常', warnMessageText: '', dateText: '2024-05-06', timeText: '07:08', metricValue: '--' },
  ],
  [
    'an assessment at half past midnight',
    HealthAssessModel,
    { score: '86.6', createTime: '2024-03-05 00:30:00', title: 'null' },
    { scoreText: '87', title: '健康评估', historyTimeText: '2024-03-05  12:30am' },
  ],
  [
    'vital signs written as pairs',
    HealthSignModel,
    { sbp: '135/85', oxygen: '98', signGluBefore: 5.6, createTime: '2024-03' },
    { bloodPressureText: '135/--mmHg', bloodOxygenText: '98%Hbo2', bloodSugarText: '5.6', yearText: '2024' },
  ],
  [
    'a medicine with few details',
    HealthMedicationModel,
    {
      freqCode: 'EVERY_3_DAY',
      doseAmount: '1.00',
      stockQty: '12.5',
      lowStockAlert: 'Y',
      startDate: '2024-01-01',
    },
    {
      drugName: '',
      displayPlan: '每次1片，每3日1次',
      shortStockText: '剩余12.5片',
      lowStockAlertEnabled: true,
    },
  ],
  [
    'the pictures of a report, sent as texts or maps',
    HealthReportModel,
    { fileUrls: ['a.jpg', '', 'null', { url: 'b.jpg' }], createTime: '2024-04-01 10:20:00' },
    { fileUrls: ['a.jpg', 'b.jpg'], displayDate: '2024-04-01', title: '体检报告' },
  ],
  [
    'a tongue examination without a title',
    HealthSelfExamRecordModel.of('tongue'),
    { reportId: '7' },
    { id: 7, title: '中医舌诊记录' },
  ],
  [
    'a self-exam with one filled line',
    HealthSelfExamDetailModel,
    { body_analysis: [{ label: '气虚', result: '轻' }, {}] },
    { bodyAnalysis: [{ title: '气虚', value: '轻' }], hasContent: true },
  ],
  [
    'a western check-up with nested results',
    HealthWesternCheckDetailModel,
    {
      qzReportResult: [
        { resultData: { totalScore: 82, LaboratoryReports: { cbcReport: [{ name: '血红蛋白' }] } } },
      ],
    },
    { totalScore: '82', laboratoryReports: { CBCReport: [{ title: '血红蛋白' }] } },
  ],
  [
    'a station with an address made of its province and district',
    HealthCabinModel,
    {
      cabinName: 'NULL',
      orgName: '社区卫生站',
      province: '山东省',
      district: '芝罘区',
      deviceNames: '血压计，血糖仪、血压计',
    },
    { name: '社区卫生站', address: '山东省芝罘区', devices: ['血压计', '血糖仪'] },
  ],
  [
    'a category with its children sorted',
    HealthDeviceCategoryModel,
    { id: '12', isWearable: 'yes', children: [{ id: 1, sortOrder: 3 }, 7, { id: 2 }] },
    { id: 12, isWearable: true, children: [{ id: 2 }, { id: 1 }] },
  ],
])('reads %s', (_, record: { fromJson(json: unknown): unknown }, json, expected) => {
  expect(record.fromJson(json)).toMatchObject(expected);
});

test('a laboratory value is marked if its verdict says that it is off', () => {
  const isOff = (result: string) => HealthWesternCommonItem.fromJson({ result }).isOff;
  const good = ['', '正常', '阴性(-)', '未见异常', '目前未发现异常', 'A型', '淡黄色'];
  const bad = ['偏高', '轻度升高', '低于正常', '偏高，无需用药', '不正常', '阳性(+)', '↑', 'HH'];
  expect([...good, ...bad].filter(isOff)).toEqual(bad);
});

test('a task plan only has the sections and tasks that the server has filled', () => {
  const plan = HealthTaskModel.fromJson({
    exerciseTasks: '快走20分钟',
    dietAdvices: { title: '饮食', tasks: [] },
    otherTasks: {
      records: [{ id: 3, taskName: '早睡', isFinish: true }, { id: 4, taskName: '午休' }, { id: 5 }, {}],
    },
    completion: 20,
  });
  expect(plan.sections.map(({ key, items }) => [key, items.map(({ content }) => content)])).toEqual([
    ['exerciseTasks', ['快走20分钟']],
    ['otherTasks', ['早睡', '午休', '']],
  ]);
  expect(plan.progress).toBe(0.2);
  expect(updateTaskStatus(plan, 'otherTasks', 5).progress).toBe(0.5);
  expect(HealthTaskModel.fromJson(undefined)).toMatchObject({ sections: [], progress: 0 });
});

test('the current age is calculated from the birthday, not taken from the stored age', () => {
  time.stop(new Date(2026, 4, 20, 12));
  const ageAt = (birthday: string) => HealthArchiveModel.fromJson({ birthday, age: 12 }).currentAge;
  expect(['1991-05-20 08', '1991-05-21 08', '', '2027-01-01'].map(ageAt)).toEqual([35, 34, 12, 12]);
});

test.each([
  ['122.1, 37.5', '122.1,37.5'],
  ['122,37.50', '122.0,37.5'],
  ['122.1', undefined],
  ['东, 西', undefined],
  [',37.5', undefined],
])('a warning at "%s" is looked up at %s', (remarks, position) => {
  expect(positionIn(remarks)).toBe(position);
});
