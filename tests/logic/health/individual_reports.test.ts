import { expect, test } from 'vitest';
import { IndividualReportsLogic } from '@/app/modules/health/tools/individual_reports/controllers/individual_reports_logic';
import { setHttpTransport } from '@/platform/http_transport';
import { entryOf } from '../entry_of.ts';

const open = (args: Record<string, unknown>) => new IndividualReportsLogic(entryOf(args));

test.each([
  [{ birthday: '1991/5/2 8时' }, '1991-05-02'],
  [{ birthday: '1991/5/2 8时', birthdayDate: '1991-05-21' }, '1991-05-21'],
  [{ birthday: ' 属羊 ' }, '属羊'],
  [{}, ''],
])('the birthday in %o is "%s"', (args, birthday) => {
  expect(open(args).birthday).toBe(birthday);
});

test('the title selects the first tab, and without a birthday no request is sent', async () => {
  expect(['体质报告', '五气六运', '', '调理'].map((title) => open({ title }).tab)).toEqual([0, 1, 1, 2]);
  setHttpTransport(() => Promise.reject(new Error('asked')));
  const reports = open({ score: 'NULL' });
  await reports.chart.open();
  expect([reports.chart.error, reports.chart.value, reports.score]).toEqual(['', {}, '--']);
});
