import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { nav, Overlay } from '@/app/core/navigation/navigator';
import { services } from '@/app/core/services';
import { DioHttp } from '@/app/core/utils/dio_http';
import { PermissionRequestGuard } from '@/app/core/utils/permission_request_guard';
import { showLocalizedRecommendationLocationPurposeDialog as askConsent } from '@/app/core/widgets/location_purpose_dialog';
import { showLocationPermissionDialog } from '@/app/core/widgets/permission_dialog';
import { ResponseModel } from '@/app/data/models/response_model';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { cityCode, reportStartupLocation } from '@/app/data/services/localized_recommendation';
import { clock } from '@/platform/clock';
import { preferences } from '@/platform/preferences';
import { openBlankPages } from '../blank_pages.ts';
import { usePhone } from '../phone.ts';
import { time } from '../time.ts';

const hours = 60 * 60_000;
const dialogs = () => nav.stack.filter((item) => item instanceof Overlay && item.isOpen);
const answer = async (yes: boolean) => {
  nav.close(dialogs()[0] as Overlay, yes);
  await time.advance(0);
};

beforeEach(async () => {
  time.stop();
  await openBlankPages('/auth-gate', '/login', '/main/tab');
});
afterEach(() => {
  vi.restoreAllMocks();
});

test('asks for consent after the entry page has closed, with one dialog for all callers', async () => {
  const answers = Promise.all([askConsent(), askConsent()]);
  await time.advance(5000);
  expect(dialogs()).toHaveLength(0);
  nav.reset('/login');
  await time.advance(0);
  expect(dialogs()).toHaveLength(1);
  await answer(true);
  expect(await answers).toEqual([true, true]);
  expect(await askConsent()).toBe(true);
});

test("a refusal holds for 24 hours, and a dialog that closed with its page doesn't count as one", async () => {
  nav.reset('/login');
  const first = askConsent();
  await time.advance(0);
  nav.reset('/main/tab');
  expect(await first).toBe(false);

  const second = askConsent();
  await time.advance(0);
  await answer(false);
  expect(await second).toBe(false);
  await time.advance(24 * hours - 1000);
  expect(await askConsent()).toBe(false);
  await time.advance(1000);
  askConsent();
  await time.advance(0);
  expect(dialogs()).toHaveLength(1);
  await answer(false);
});

test.each([
  [-5 / 60, false],
  [23.99, false],
  [24, true],
])('%f hours after a refusal the phone may ask again: %s', async (past, allowed) => {
  await preferences.set('permission_guard.request.location', String(clock.now() - past * hours));
  expect(PermissionRequestGuard.canRequest('location')).toBe(allowed);
});

test('a refused location permission is explained once, and not asked for again', async () => {
  const phone = usePhone();
  phone.answers.location = 'denied';
  nav.reset('/main/tab');
  const asked = showLocationPermissionDialog();
  await time.advance(0);
  expect(phone.questions).toEqual(['location']);
  await answer(false);
  expect(await asked).toBe(false);
  expect(await showLocationPermissionDialog()).toBe(false);
  expect(phone.questions).toHaveLength(1);

  phone.answers.location = 'granted';
  expect(await showLocationPermissionDialog()).toBe(true);
});

test('reports the position at startup after consent, but never the default position', async () => {
  const phone = usePhone();
  phone.remembered = phone.fix();
  const post = vi.spyOn(DioHttp, 'post').mockResolvedValue(ResponseModel.fromJson({ code: 200 }));
  const appLocation = services.put(AppLocationService, new AppLocationService());
  await preferences.set('location_purpose_consent_v2', 'true');
  expect(await reportStartupLocation(appLocation)).toBe(true);
  expect(post.mock.lastCall).toMatchObject([
    'mcp/api/localized/recommendation',
    {
      data: { city_code: '330100', city_name: '威海市', cold_start: true, daily_voice_consumed: false },
      // A refusal must not reset the sign-in page, where the resident may be typing.
      extra: { inBackground: true },
    },
  ]);

  phone.answers.location = 'denied';
  expect(await reportStartupLocation(new AppLocationService())).toBe(false);
  expect(post).toHaveBeenCalledTimes(1);
});

test.each([
  ['371002', '371000'],
  [' 110105 ', '110100'],
  ['37100', '37100'],
  ['none', 'none'],
  ['', '371000'],
])('the city code of area code %j is %j', (adCode, code) => {
  expect(cityCode(adCode)).toBe(code);
});
