import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { services } from '@/app/core/services';
import { PetManagerController } from '@/app/modules/pet_manager/controllers/pet_manager_controller';
import { onForegroundChange } from '@/platform/app_lifecycle';
import { openBlankPages } from '../blank_pages.ts';
import { eventually } from '../eventually.ts';

vi.mock('@/platform/speech', () => ({ speech: { isAvailable: async () => false, stop: async () => {} } }));
vi.mock('@/platform/microphone', () => ({ microphone: {} }));
vi.mock('@/platform/app_lifecycle', () => ({ onForegroundChange: vi.fn(), isInForeground: () => true }));

let pet: PetManagerController;

beforeEach(async () => {
  await openBlankPages('/main/tab', '/pet-manager/chat', '/pet-manager/private-chat');
  pet = new PetManagerController();
  pet.finishGuide();
  if (nav.page) pet.show(nav.page);
});
afterEach(() => services.clear());

const goToBackground = () => vi.mocked(onForegroundChange).mock.lastCall?.[0](false);

test.each<[string, boolean, () => unknown]>([
  ['its tab is in view', true, () => {}],
  ['another tab is in view', false, () => nav.page && pet.hide(nav.page)],
  ['a page covers its tab', false, () => nav.push('/pet-manager/chat')],
  ['a sheet covers its tab', true, () => nav.sheet(() => null)],
  ['the app is in the background', false, goToBackground],
])('when %s, the assistant may listen for its name: %s', async (_, may, act) => {
  act();
  await eventually(() => expect(pet.mayListen).toBe(may));
});

test('the assistant may listen again after a second page of it has closed above the tab', async () => {
  const above = {} as Entry;
  pet.show(above);
  pet.hide(above);
  expect([pet.mayListen, pet.mayBeHeard]).toEqual([true, true]);
});

test('late answers are not read aloud in a chat between residents', async () => {
  nav.push('/pet-manager/private-chat', {});
  await eventually(() => expect(pet.mayBeHeard).toBe(false));
});

test('the assistant only listens after the resident has finished the guide', () => {
  const fresh = new PetManagerController();
  if (nav.page) fresh.show(nav.page);
  expect(fresh.mayListen).toBe(false);
});
