import { expect, test } from 'vitest';
import { getMaintenanceRequestList } from '@/app/data/providers/maintenance_request';
import { CaseForm } from '@/app/modules/square/community/cases/controllers/case_form';
import { repairQuestions, sendRepair } from '@/app/modules/square/community/cases/maintenance_requests';
import { entryOf } from '../entry_of.ts';
import { eventually } from '../eventually.ts';
import { server, signIn, withServer, xiaoman } from '../stand_in.ts';

withServer();

function openForm() {
  const entry = entryOf();
  const form = new CaseForm({ entry, questions: repairQuestions, send: sendRepair });
  form.onInit();
  return { form, entry };
}

test('sending a reopened form while its first request is still pending reports the fault once', async () => {
  const { control } = server;
  signIn(xiaoman);
  const reports = () => control.requestsTo('community/repairOrder').length;
  const first = openForm();
  Object.assign(first.form, { type: '管道电路' });
  first.form.addressController.text = '2栋501';
  first.form.detailController.text = '水龙头整夜滴水';
  const arrive = control.hold('community/repairOrder');
  const sent = first.form.submit();
  await eventually(() => expect(reports()).toBe(1));
  first.entry.close();
  first.form.onClose();

  const { form } = openForm();
  expect(form.detailController.text).toBe('水龙头整夜滴水');
  const again = form.submit();
  // This takes long enough for a second look-up and report.
  for (let i = 0; i < 4; i++) await getMaintenanceRequestList(0, 1, 50);
  arrive();
  await Promise.all([sent, again]);
  expect(reports()).toBe(1);
});
