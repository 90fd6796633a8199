import { afterEach, expect, test } from 'vitest';
import { PetContacts } from '@/app/modules/pet_manager/controllers/pet_contacts';
import { signIn, startServer, stopServer, xiaoman } from '../stand_in.ts';

afterEach(stopServer);

test('a friend counts as accepted although the answer got lost, and not when nothing arrived', async () => {
  const { control } = await startServer();
  signIn(xiaoman);
  const contacts = new PetContacts();
  await contacts.requests.refresh();
  const [one, other] = (contacts.requests.value ?? []).map(({ id }) => id);
  const path = 'im/friendRequest/handle';
  control.next(path, { lose: true });
  // Some servers go on listing what has been handled.
  const data = [{ id: one, status: 1, handleTime: '2026-05-01 09:30:00' }];
  control.next('im/friendRequest/requests', { envelope: { code: 200, data } });
  expect(await contacts.retrievePendingFriendRequests(one ?? 0)).toBe(true);
  control.next(path, { drop: true });
  expect(await contacts.retrievePendingFriendRequests(other ?? 0)).toBe(false);
  expect([...contacts.accepted]).toEqual([one]);
});
