import { expect, test } from 'vitest';
import { PendingChange } from '@/app/core/utils/pending_change';
import { eventually } from '../eventually.ts';

test('a changed row stays pending until its list has loaded again', async () => {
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
  // `run` rejects without waiting for the list.
  await expect(refused).rejects.toThrow('somebody was quicker');
  expect(pending.id).toBe(17);
  come();
  await eventually(() => expect(pending.id).toBeUndefined());
});
