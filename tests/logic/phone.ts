import { vi } from 'vitest';
import { clock } from '@/platform/clock';
import { type Fix, geolocation } from '@/platform/geolocation';
import { type HttpRequest, setHttpTransport } from '@/platform/http_transport';
import { type PermissionAnswer, type PermissionName, permissions } from '@/platform/permissions';

let phones = 0;

/** Mocks the phone's permissions and positions, and the map service. The test sets what they answer. */
export function usePhone() {
  // Each test has a place of its own, because the app remembers the addresses of places.
  const longitude = 120.1473 + 0.001 * phones++;
  const phone = {
    answers: { location: 'granted' } as Partial<Record<PermissionName, PermissionAnswer>>,
    /** The permissions that were requested, in order. */
    questions: [] as PermissionName[],
    remembered: undefined as Fix | undefined,
    current: undefined as Fix | undefined,
    watches: [] as { fix: (fix: Fix) => void; fail: (error: unknown) => void; stopped: boolean }[],
    fix: (accuracy = 30, more: Partial<Fix> = {}): Fix => ({
      latitude: 30.2929,
      longitude,
      accuracy,
      timestamp: clock.now(),
      ...more,
    }),
    /** Sends a position to every watch that has not been stopped. */
    measure: (accuracy?: number, more?: Partial<Fix>) => {
      for (const watch of phone.watches) if (!watch.stopped) watch.fix(phone.fix(accuracy, more));
    },
    /** Answers for the map service, which names every place after its coordinates. */
    map: async ({ url }: HttpRequest) => {
      const poiName = `at ${new URL(url).searchParams.get('location')}`;
      const regeocode = { addressComponent: { adcode: '330105' }, pois: [{ name: poiName }] };
      return { status: 200, text: JSON.stringify({ status: '1', regeocode }) };
    },
  };
  vi.spyOn(permissions, 'check').mockImplementation(async (name) =>
    phone.answers[name] === 'granted' ? 'granted' : 'prompt',
  );
  vi.spyOn(permissions, 'request').mockImplementation(async (name) => {
    phone.questions.push(name);
    return phone.answers[name] ?? 'denied';
  });
  const known = async (fix?: Fix) => fix ?? Promise.reject(new Error('no position'));
  vi.spyOn(geolocation, 'isOn').mockResolvedValue(true);
  vi.spyOn(geolocation, 'lastKnown').mockImplementation(() => known(phone.remembered));
  vi.spyOn(geolocation, 'current').mockImplementation(() => known(phone.current));
  vi.spyOn(geolocation, 'watch').mockImplementation((_interval, fix, fail) => {
    const watch = { fix, fail, stopped: false };
    phone.watches.push(watch);
    return () => {
      watch.stopped = true;
    };
  });
  setHttpTransport((request) => phone.map(request));
  return phone;
}
