import { expect, test } from 'vitest';
import { PetContacts } from '@/app/modules/pet_manager/controllers/pet_contacts';
import { server, signIn, withServer, xiaoman } from '../stand_in.ts';

withServer();

test('accepting a friend succeeds when only the response gets lost, and fails when the request does', async () => {
  const { control } = server;
  signIn(xiaoman);
  const contacts = new PetContacts();
  await contacts.requests.refresh();
  const [one, other] = (contacts.requests.value ?? []).map(({ id }) => id);
  const path = 'im/friendRequest/handle';
  control.next(path, { loseResponse: true });
  // Some servers still list requests that have been handled.
  const data = [{ id: one, status: 1, handleTime: '2026-05-01 09:30:00' }];
  control.next('im/friendRequest/requests', { envelope: { code: 200, data } });
  expect(await contacts.retrievePendingFriendRequests(one ?? 0)).toBe(true);
  control.next(path, { loseRequest: true });
  expect(await contacts.retrievePendingFriendRequests(other ?? 0)).toBe(false);
  expect([...contacts.accepted]).toEqual([one]);
});
