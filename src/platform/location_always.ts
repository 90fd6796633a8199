import { registerPlugin } from '@capacitor/core';
import { runLateTimers } from './clock';
import type { Fix, Notice } from './geolocation';
import { isNative } from './native';

/** Measures positions in the background, too, and keeps the app running there. See `plugins/phone`. */
interface Plugin {
  /** Calls `onFix` about every `interval` ms until `stop`. A second call replaces the first. */
  start(
    options: Notice & { interval: number },
    onFix: (fix?: Fix, error?: unknown) => void,
  ): Promise<unknown>;
  stop(): Promise<void>;
  checkPermissions(): Promise<{ backgroundLocation: string }>;
  /** Only iPhones also know `location`. */
  requestPermissions(options: {
    permissions: ['location' | 'backgroundLocation'];
  }): Promise<{ backgroundLocation: string }>;
  /** Called every 20 seconds until `stop`. */
  addListener(event: 'tick', listener: () => void): Promise<unknown>;
}

export const locationAlways = registerPlugin<Plugin>('LocationAlways');

if (isNative()) locationAlways.addListener('tick', runLateTimers);
