import { clock, withTimeout } from './clock';
import { locationAlways } from './location_always';
import { isNative, systemName } from './native';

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
  /** A position from the last 15 minutes, if the phone still has one; rejects otherwise. */
  lastKnown(): Promise<Fix>;
  /** Measures the position now; rejects if that takes longer than `limit` ms. */
  current(limit: number): Promise<Fix>;
  /**
   * Calls `onFix` about every `interval` ms; with a `notice`, also while the app is in the background. Returns a
   * function that stops this. Only one watch at a time may have a notice.
   */
  watch(
    interval: number,
    onFix: (fix: Fix) => void,
    onError: (error: unknown) => void,
    notice?: Notice,
  ): () => void;
}

/** The notification that Android shows while the app measures positions in the background. */
export interface Notice {
  title: string;
  text: string;
}

const remembered: PositionOptions = { maximumAge: 15 * 60_000, timeout: 1000 };
const exact: PositionOptions = { enableHighAccuracy: true, maximumAge: 0 };

const fixOf = ({ coords, timestamp }: { coords: Omit<Fix, 'timestamp'>; timestamp: number }): Fix => ({
  latitude: coords.latitude,
  longitude: coords.longitude,
  accuracy: coords.accuracy,
  timestamp,
});

/** Converts the browser's own error, which is no `Error` and reads "[object …]" in a log. */
const readable = ({ message }: GeolocationPositionError) => new Error(message);

const ask = (options: PositionOptions) =>
  new Promise<Fix>((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(
      (position) => resolve(fixOf(position)),
      (error) => reject(readable(error)),
      options,
    );
  });

interface Listener {
  onFix: (fix: Fix) => void;
  onError: (error: unknown) => void;
}

/**
 * All listeners share one `watchPosition`: while the position doesn't change, Chromium gives a second watch nothing.
 * The first one reports every change, so its last position still holds.
 */
const listeners = new Set<Listener>();
let watchId = 0;
let last: Fix | undefined;

const withCurrentTime = (fix: Fix): Fix => ({ ...fix, timestamp: clock.now() });

function listen(listener: Listener): () => void {
  if (listeners.size === 0)
    watchId = navigator.geolocation.watchPosition(
      (position) => {
        last = fixOf(position);
        for (const { onFix } of [...listeners]) onFix(last);
      },
      (error) => {
        last = undefined;
        for (const { onError } of [...listeners]) onError(readable(error));
      },
      exact,
    );
  listeners.add(listener);
  // In a microtask, so that the caller has the function that stops this before `onFix` is called.
  queueMicrotask(() => {
    if (last && listeners.has(listener)) listener.onFix(withCurrentTime(last));
  });
  return () => {
    if (!listeners.delete(listener) || listeners.size > 0) return;
    navigator.geolocation.clearWatch(watchId);
    last = undefined;
  };
}

const browser: Geolocation = {
  isOn: async () => 'geolocation' in navigator,
  lastKnown: async () => (last ? withCurrentTime(last) : ask(remembered)),
  current(limit) {
    let stop = () => {};
    const fix = new Promise<Fix>((onFix, onError) => {
      stop = listen({ onFix, onError });
    });
    return withTimeout(limit, fix).finally(stop);
  },
  watch: (_interval, onFix, onError) => listen({ onFix, onError }),
};

const plugin = () => import('@capacitor/geolocation');

/** The plugin's own time limit only begins once Google's services have answered, which they may never do. */
const askPlugin = async (limit: number, options: PositionOptions) =>
  fixOf(await withTimeout(limit, (await plugin()).Geolocation.getCurrentPosition(options)));

const phone: Geolocation = {
  // The plugin can't be asked directly, but this call rejects if the location service is off.
  isOn: async () =>
    (await plugin()).Geolocation.checkPermissions().then(
      () => true,
      () => false,
    ),
  lastKnown: () => askPlugin(5000, remembered),
  current: (timeout) => askPlugin(timeout, { ...exact, timeout }),
  watch(interval, onFix, onError, notice) {
    if (notice) {
      locationAlways
        .start({ ...notice, interval }, (fix, error) => (fix ? onFix(fix) : onError(error)))
        .catch(onError);
      return () => locationAlways.stop();
    }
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

/**
 * For a second try. On Android, the plugin asks Google's services, or the satellites if there are none. Neither finds
 * phones indoors where Google can't be reached. The web view asks the phone's own location service, which does.
 */
export const otherGeolocation = () => (systemName() === 'Android' ? browser : geolocation);
