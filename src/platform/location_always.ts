import { registerPlugin } from '@capacitor/core';

interface Position {
  latitude: number;
  longitude: number;
  accuracy: number;
  /** Milliseconds since 1970. */
  timestamp: number;
}

/** Measures positions in the background, too, and keeps the app running there. See `plugins/phone`. */
interface Plugin {
  /** Calls `onPosition` about every `interval` ms until `stop`. A second call replaces the first. */
  start(
    options: { title: string; text: string; interval: number },
    onPosition: (position?: Position, error?: unknown) => void,
  ): Promise<unknown>;
  stop(): Promise<void>;
  checkPermissions(): Promise<{ backgroundLocation: string }>;
  /** Only iPhones also know `location`. */
  requestPermissions(options: {
    permissions: ['location' | 'backgroundLocation'];
  }): Promise<{ backgroundLocation: string }>;
}

export const locationAlways = registerPlugin<Plugin>('LocationAlways');
