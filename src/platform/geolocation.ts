import { isNative } from './native';

/** A measured position, in WGS-84. */
export interface Fix {
  latitude: number;
  longitude: number;
  /** The radius in metres within which the phone is. */
  accuracy: number;
  /** Milliseconds since 1970. */
  timestamp: number;
}

export interface Geolocation {
  /** Whether the phone's location service is switched on. */
  isOn(): Promise<boolean>;
  /** What the phone still remembers of the last quarter of an hour. */
  lastKnown(): Promise<Fix>;
  /** One position measured now, within `limit` ms. */
  current(limit: number): Promise<Fix>;
  /** Positions about every `interval` ms. Answers how to stop. */
  watch(interval: number, onFix: (fix: Fix) => void, onError: (error: unknown) => void): () => void;
}

const remembered: PositionOptions = { maximumAge: 15 * 60_000, timeout: 1000 };
const exact: PositionOptions = { enableHighAccuracy: true, maximumAge: 0 };

const fixOf = ({ coords, timestamp }: { coords: Omit<Fix, 'timestamp'>; timestamp: number }): Fix => ({
  latitude: coords.latitude,
  longitude: coords.longitude,
  accuracy: coords.accuracy,
  timestamp,
});

/** The browser's own is no `Error` and reads as "[object …]". */
const readable = ({ message }: GeolocationPositionError) => new Error(message);

const ask = (options: PositionOptions) =>
  new Promise<Fix>((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(
      (position) => resolve(fixOf(position)),
      (error) => reject(readable(error)),
      options,
    );
  });

const browser: Geolocation = {
  isOn: async () => 'geolocation' in navigator,
  lastKnown: () => ask(remembered),
  current: (timeout) => ask({ ...exact, timeout }),
  watch(_interval, onFix, onError) {
    const id = navigator.geolocation.watchPosition(
      (position) => onFix(fixOf(position)),
      (error) => onError(readable(error)),
      exact,
    );
    return () => navigator.geolocation.clearWatch(id);
  },
};

const plugin = () => import('@capacitor/geolocation');

const phone: Geolocation = {
  // Only this call tells: it fails when the service is off.
  isOn: async () =>
    (await plugin()).Geolocation.checkPermissions().then(
      () => true,
      () => false,
    ),
  lastKnown: async () => fixOf(await (await plugin()).Geolocation.getCurrentPosition(remembered)),
  current: async (timeout) =>
    fixOf(await (await plugin()).Geolocation.getCurrentPosition({ ...exact, timeout })),
  watch(interval, onFix, onError) {
    let stopped = false;
    const watching = plugin().then(({ Geolocation }) =>
      Geolocation.watchPosition({ ...exact, interval, timeout: 10 * interval }, (position, error) => {
        if (stopped) return;
        if (position) onFix(fixOf(position));
        else onError(error);
      }),
    );
    watching.catch(onError);
    return () => {
      stopped = true;
      watching.then(async (id) => (await plugin()).Geolocation.clearWatch({ id })).catch(() => undefined);
    };
  },
};

export const geolocation: Geolocation = isNative() ? phone : browser;
