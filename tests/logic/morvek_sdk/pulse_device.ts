/*
 * Shared set-up for the pulse device tests: a client wired to simulated devices, optionally
 * already connected. Connecting takes simulated time, so the promise has to be started first and
 * the clock advanced while it is pending, which `after` does.
 */
import { SimulatedPulseDevice, SimulatedPulseDevices } from '@/morvek_sdk/simulated_pulse_devices';
import { RuzBleClient } from '@/morvek_sdk/src/ruz_ble_client';
import { time } from '../time.ts';

/** Advances the clock while `work` is running, and returns its result. */
export async function after<T>(ms: number, work: Promise<T>): Promise<T> {
  // Marks a rejection during the advance as handled; the caller still receives it, because `work`
  // itself is returned.
  work.catch(() => {});
  await time.advance(ms);
  return work;
}

export const sighted = (device: SimulatedPulseDevice) => ({ id: device.id, name: device.name, rssi: -52 });

export function makeClient(...more: SimulatedPulseDevice[]) {
  const device = new SimulatedPulseDevice('D0:01', 'mv-1');
  return { device, client: new RuzBleClient(new SimulatedPulseDevices([device, ...more])) };
}

export async function connectedClient() {
  const made = makeClient();
  await after(300, made.client.connect(sighted(made.device)));
  return made;
}
