import { vi } from 'vitest';
import { clock } from '@/platform/clock';
import { type Fix, geolocation } from '@/platform/geolocation';
import { type HttpRequest, setHttpTransport } from '@/platform/http_transport';
import { type PermissionAnswer, type PermissionName, permissions } from '@/platform/permissions';

/** A phone that the test moves, with a resident who answers its questions. */
export function usePhone() {
  const phone = {
    answers: { location: 'granted' } as Partial<Record<PermissionName, PermissionAnswer>>,
    /** What the phone would ask, in order. */
    questions: [] as PermissionName[],
    remembered: undefined as Fix | undefined,
    current: undefined as Fix | undefined,
    watches: [] as { fix: (fix: Fix) => void; fail: (error: unknown) => void; stopped: boolean }[],
    fix: (accuracy = 30, more: Partial<Fix> = {}): Fix => ({
      latitude: 30.2929,
      longitude: 120.1473,
      accuracy,
      timestamp: clock.now(),
      ...more,
    }),
    /** A position for whoever watches now. */
    measure: (accuracy?: number, more?: Partial<Fix>) => {
      for (const watch of phone.watches) if (!watch.stopped) watch.fix(phone.fix(accuracy, more));
    },
    /** How the map service answers; it names every place after its point. */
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
