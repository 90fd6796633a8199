import { expect, test, vi } from 'vitest';
import { eventually } from '../eventually.ts';

test("reads the position and its permission through the phone's plugin", async () => {
  const position = { timestamp: 5, coords: { latitude: 30.29, longitude: 120.14, accuracy: 20 } };
  const fix = { ...position.coords, timestamp: 5 };
  const answers: Record<string, unknown> = {
    checkPermissions: { location: 'denied', coarseLocation: 'granted' },
    requestPermissions: { location: 'denied', coarseLocation: 'denied' },
    getCurrentPosition: position,
    clearWatch: undefined,
  };
  const methods = [
    ...Object.keys(answers).map((name) => ({ name, rtype: 'promise' })),
    { name: 'watchPosition', rtype: 'callback' },
  ];
  let watched: unknown = position;
  const cleared = vi.fn();
  vi.stubGlobal('androidBridge', {});
  vi.stubGlobal('Capacitor', {
    isNativePlatform: () => true,
    getPlatform: () => 'android',
    PluginHeaders: [
      { name: 'Geolocation', methods },
      { name: 'LocationAlways', methods: [{ name: 'addListener' }] },
    ],
    nativePromise: async (_plugin: string, method: string, options: unknown) => {
      if (method === 'clearWatch') cleared(options);
      return answers[method];
    },
    nativeCallback: async (
      _plugin: string,
      _method: string,
      _options: unknown,
      tell: (data: unknown) => void,
    ) => {
      tell(watched);
      return 'watch-1';
    },
  });
  const { geolocation } = await import('@/platform/geolocation');
  const { permissions } = await import('@/platform/permissions');

  expect(await permissions.check('location')).toBe('granted');
  expect(await permissions.request('location')).toBe('denied');
  answers.checkPermissions = { location: 'denied', coarseLocation: 'denied' };
  expect(await permissions.check('location')).toBe('denied');
  expect(await geolocation.isOn()).toBe(true);
  expect(await geolocation.current(1000)).toEqual(fix);
  // Google's services may never answer.
  answers.getCurrentPosition = new Promise(() => {});
  await expect(geolocation.current(10)).rejects.toBeDefined();
  const measured = vi.fn();
  const stop = geolocation.watch(1000, measured, () => {});
  await eventually(() => expect(measured).toHaveBeenCalledWith(fix));
  stop();
  await eventually(() => expect(cleared).toHaveBeenCalledWith({ id: 'watch-1' }));

  // If the plugin finds nothing, Android's web view is asked.
  watched = undefined;
  answers.checkPermissions = { location: 'granted' };
  const watchPosition = (tell: PositionCallback) =>
    tell({ ...position, timestamp: Date.now() } as GeolocationPosition);
  vi.stubGlobal('navigator', { geolocation: { watchPosition, clearWatch: vi.fn() } });
  const { LocationUtils } = await import('@/app/core/utils/location_utils');
  expect(await LocationUtils.measurePosition()).toBeDefined();
});
