import { expect, test } from 'vitest';
import { HealthAssessController } from '@/app/modules/health/tools/assess/controllers/health_assess_controller';
import { HealthAssessHistoryController } from '@/app/modules/health/tools/assess/controllers/health_assess_history_controller';
import { HealthSignController } from '@/app/modules/health/tools/sign/controllers/health_sign_controller';
import { HealthSignHistoryController } from '@/app/modules/health/tools/sign/controllers/health_sign_history_controller';
import { scorePart } from '@/app/modules/health/tools/western_check/controllers/health_western_check_detail_controller';
import { ownArchive } from '../../../server/shared/families.ts';
import { measurementsOf } from '../../../server/shared/measurements.ts';
import { entryOf } from '../entry_of.ts';
import { server, signIn, withServer, zhou } from '../stand_in.ts';

withServer();

test('the history of vital signs shows the latest year, and each record opens with its own values', async () => {
  const archive = ownArchive(server.world, signIn(zhou));
  const old = {
    id: 5,
    archive,
    source: 'station' as const,
    values: { sbp: 151 },
    time: Date.UTC(2019, 4, 6),
  };
  measurementsOf(server.world).unshift(old);
  const history = new HealthSignHistoryController(entryOf());
  await history.records.open();
  const latest = history.records.value?.[0];
  expect(history.selectedYear).toBe(latest?.yearText);
  expect(history.filteredRecords).not.toContainEqual(expect.objectContaining({ cardId: 5 }));
  history.chooseYear('2019');
  expect(history.filteredRecords.map(({ bloodPressureText }) => bloodPressureText)).toEqual(['151/--mmHg']);

  const [newest, one] = [
    new HealthSignController(entryOf()),
    new HealthSignController(entryOf({ cardId: '5' })),
  ];
  await Promise.all([newest.record.open(), one.record.open()]);
  expect([newest.record.value?.cardId, one.record.value?.signPressHigh]).toEqual([latest?.cardId, 151]);
  expect([newest.showHistory, one.showHistory]).toEqual([true, false]);
});

test('an assessment from the history shows at once, the latest comes from the server', async () => {
  signIn(zhou);
  const history = new HealthAssessHistoryController(entryOf());
  await history.records.open();
  const [latest, , oldest] = history.records.items;
  const own = new HealthAssessController(entryOf());
  await own.assessment.open();
  expect(own.assessment.value).toMatchObject({ id: latest?.id, score: 82 });
  const chosen = new HealthAssessController(entryOf({ assessId: oldest?.id, assess: oldest }));
  await chosen.assessment.open();
  expect(chosen.assessment.value).toBe(oldest);
  const byId = new HealthAssessController(entryOf({ id: oldest?.id }));
  await byId.assessment.open();
  expect(byId.assessment.value).toEqual(oldest);
});

test.each([
  ['86.5', 0.865],
  ['A级92', 0.92],
  ['7.5.3', 0.075],
  ['120', 1],
  ['', 0],
])('a score of "%s" fills %d of the ring', (score, part) => {
  expect(scorePart(score)).toBeCloseTo(part);
});
