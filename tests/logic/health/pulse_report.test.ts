import { expect, test } from 'vitest';
import { readPulseReport } from '@/app/data/models/health/pulse_report';
import { HealthPulseReportListController } from '@/app/modules/health/tools/pulse_measurement/controllers/health_pulse_report_list_controller';
import {
  readReportId,
  readRowReportId,
} from '@/app/modules/health/tools/pulse_measurement/controllers/read_report_id';
import { entryOf } from '../entry_of.ts';
import { server, signIn, withServer, xiaoman } from '../stand_in.ts';

withServer();

test('reads the filled parts of a report from all places where the server puts them', () => {
  expect(readPulseReport(undefined)).toEqual({
    title: '脉诊报告',
    physique: '',
    time: '',
    score: undefined,
    sections: [],
  });
  expect(readPulseReport({ physique: { tizhi: '平和' } })).toMatchObject({
    physique: '',
    sections: [{ title: '体质说明', text: '平和' }],
  });
  const report = readPulseReport({
    score: '85.5',
    reportData: {
      meridianBarChart: { c10: { value: '12.5' }, c2: { value: -80 }, c1: { name: 'x' }, C3: { value: 1 } },
      moistureBlood: { title: 'T', tips: ['a', ' ', 'b'], k1: { value: '3' }, k2: 5 },
    },
    report: {
      score: 10,
      visitInfo: { patient: { name: '' }, jkzs: { qixue: 1, han: '2', hanExplain: '略寒', re: null } },
      ruzReport: { visitInfo: { parts: [{ part: 1, guanResult: { freq: 72, tension: '暂无' } }] } },
      healthPlan: [{ amEfficacy: '安神<br/>助眠' }, { ajOperation: 'null' }],
    },
  });
  expect(report).toMatchObject({ title: '脉诊报告', score: 85.5 });
  expect(report.sections).toEqual([
    {
      title: '健康辨识',
      kind: 'signs',
      signs: [
        { name: '气血', text: '1', isFine: true },
        { name: '寒象', text: '略寒', isFine: false },
      ],
    },
    {
      title: '脉象分析',
      kind: 'hands',
      hands: [
        {
          name: '右手',
          positions: [{ name: '关部', metrics: [{ text: '脉率：72 次/分', note: '' }] }],
        },
      ],
    },
    {
      title: '经络柱状图',
      kind: 'bars',
      tips: '',
      bars: [
        { name: '1', value: undefined },
        { name: '2', value: -80 },
        { name: '10', value: 12.5 },
      ],
    },
    { title: 'T', kind: 'values', tips: 'a\nb', values: [{ name: 'k1', value: 3 }] },
    {
      title: '健康调理方案',
      kind: 'plan',
      methods: [{ name: '按摩调理', lines: ['调理作用：安神\n助眠'] }],
    },
  ]);
});

test.each([
  [{ id: null, reportId: 7 }, 7],
  [{ data: { reportId: '12' } }, 12],
  [{ report: { reportData: { visitId: '55' } } }, 55],
  ['0', 0],
  [undefined, 0],
])('the report id in %j is %i', (answer, id) => {
  expect(readReportId(answer)).toBe(id);
});

test.each([
  [{ visitId: 3, deviceReportId: 4 }, 4],
  [{ report: { id: '5' } }, 5],
  [{ id: 0, visitId: 3 }, 0],
])('the row %j opens report %i, and never that of another visit', (row, id) => {
  expect(readRowReportId(row)).toBe(id);
});

test('the row of a report is marked while the report is loading', async () => {
  const { control } = server;
  signIn(xiaoman);
  const page = new HealthPulseReportListController(entryOf());
  await page.reports.open();
  const [row = {}] = page.reports.value ?? [];
  control.next(`health/front/device/report/${readReportId(row)}`, { status: 500 });
  const opened = page.openReport(row);
  expect(page.opening).toBe(row);
  await opened;
  expect(page.opening).toBeUndefined();
});
