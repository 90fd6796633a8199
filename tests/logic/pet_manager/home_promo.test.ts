import { runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { guideKey, PetManagerController } from '@/app/modules/pet_manager/controllers/pet_manager_controller';
import { PromoProduct, promoSources } from '@/app/modules/pet_manager/data/pet_promo_models';
import { showHomePromo } from '@/app/modules/pet_manager/widgets/home_promo';
import { preferences } from '@/platform/preferences';
import { openBlankPages } from '../blank_pages.ts';
import { eventually } from '../eventually.ts';
import { server, signIn, withServer, xiaoman, zhou } from '../stand_in.ts';

withServer({ as: xiaoman });

vi.mock('@/app/modules/pet_manager/widgets/home_promo', () => ({ showHomePromo: vi.fn() }));

beforeEach(async () => {
  await openBlankPages('/main/tab', '/mall');
});

test('recommendations are shown after the guide, once for each sign-in, and only if there are any', async () => {
  const pet = new PetManagerController();
  const asked = () => server.control.requestsTo('community/posts/focusFeedVoice').length;
  const leaveAndReturn = async () => {
    const before = asked();
    nav.push('/mall');
    nav.pop();
    await eventually(() => expect(asked()).toBe(before + 1));
  };
  pet.show(nav.page as Entry);
  expect(asked()).toBe(0);
  preferences.set(guideKey, 'true');
  server.control.next('community/posts/focusFeedVoice', { status: 500 });
  pet.finishGuide();
  await eventually(() => expect(asked()).toBe(1));
  // Answered after the requests above.
  await Promise.all(promoSources.map((ask) => ask()));
  server.control.recommends = true;
  await leaveAndReturn();
  await eventually(() => expect(showHomePromo).toHaveBeenCalledTimes(1));
  nav.push('/mall');
  nav.pop();
  signIn(zhou);
  server.control.recommends = false;
  await leaveAndReturn();
  // Answered after the requests above.
  await Promise.all(promoSources.map((ask) => ask()));
  server.control.recommends = true;
  nav.push('/mall');
  nav.pop();
  signIn(xiaoman);
  await leaveAndReturn();
  await eventually(() => expect(showHomePromo).toHaveBeenCalledTimes(2));
  expect(asked()).toBe(6);
});

test.each<[string, (pet: PetManagerController, isBusy: boolean) => void]>([
  [
    'talks to 小屿',
    ({ wake }, isBusy) =>
      runInAction(() => {
        wake.isTalking = isBusy;
      }),
  ],
  ['searches the chats', (pet, isBusy) => pet.switchTopTab(isBusy ? 'chat' : 'assistant')],
])('recommendations that load while the resident %s are shown afterwards', async (_, setBusy) => {
  vi.mocked(showHomePromo).mockClear();
  preferences.set(guideKey, 'true');
  server.control.recommends = true;
  const answer = server.control.hold('mcp/api/recommend/user');
  const pet = new PetManagerController();
  pet.show(nav.page as Entry);
  setBusy(pet, true);
  answer();
  // Answered after the requests above.
  await Promise.all(promoSources.map((ask) => ask()));
  expect(showHomePromo).not.toHaveBeenCalled();
  setBusy(pet, false);
  await eventually(() => expect(showHomePromo).toHaveBeenCalledOnce());
  expect(server.control.requestsTo('mcp/api/recommend/user')).toHaveLength(2);
});

test('recommendations are requested again after a return to the app', async () => {
  vi.mocked(showHomePromo).mockClear();
  const phone = new EventTarget();
  vi.stubGlobal('document', phone);
  preferences.set(guideKey, 'true');
  server.control.recommends = true;
  const breakOff = server.control.hold('mcp/api/recommend/user', { loseRequest: true });
  server.control.next('community/posts/focusFeedVoice', { status: 502 });
  new PetManagerController().show(nav.page as Entry);
  for (const hidden of [true, false]) {
    Object.assign(phone, { hidden });
    phone.dispatchEvent(new Event('visibilitychange'));
  }
  breakOff();
  await eventually(() => expect(showHomePromo).toHaveBeenCalledOnce());
  vi.unstubAllGlobals();
});

test.each([
  [{ price: 12 }, '¥12'],
  [{ price: 19.9 }, '¥19.90'],
  [{ price: null, amount: ' 30 ' }, '¥30'],
  [{ salePrice: '¥5起' }, '¥5起'],
  [{}, '¥0'],
])('%j costs %s', (json, text) => {
  expect(PromoProduct.fromJson(json).priceText).toBe(text);
});
