import { expect, test } from 'vitest';
import { PendingChange } from '@/app/core/utils/pending_change';
import { eventually } from '../eventually.ts';

test('a row that was changed can be used again when its list has come, not before', async () => {
  const pending = new PendingChange();
  let come = () => {};
  const list = new Promise<void>((resolve) => {
    come = resolve;
  });
  const refused = pending.run(
    17,
    () => Promise.reject(new Error('somebody was quicker')),
    '已接单',
    () => list,
  );
  // Nobody has to wait for the list to hear of it.
  await expect(refused).rejects.toThrow('somebody was quicker');
  expect(pending.id).toBe(17);
  come();
  await eventually(() => expect(pending.id).toBeUndefined());
});
