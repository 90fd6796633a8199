import { Capacitor, registerPlugin } from '@capacitor/core';
import { settings } from '@/settings';
import { simulated } from './simulated';

/** Connects the app with the SDK of the ring's maker on the phone. All values are plain JSON. */
export interface RingChannel {
  invoke(method: string, argument?: unknown): Promise<unknown>;
  /** `handler` gets the calls that the SDK makes to the app. */
  onCall(handler: (method: string, argument: unknown) => void): void;
  /** Listens for events. Returns a function that stops this. */
  listen(listener: (event: unknown) => void): () => void;
}

interface Call {
  method: string;
  argument?: unknown;
}

/**
 * On the phone, calls and events each have a native plugin, which is named in the settings and comes with the maker's
 * SDK. Both plugins send "message" events. Without the SDK, calls reject as unavailable.
 */
interface Plugin<Message> {
  invoke(call: Call): Promise<{ result?: unknown }>;
  addListener(name: 'message', listener: (message: Message) => void): Promise<{ remove(): Promise<void> }>;
}

function phone(): RingChannel {
  const methods = registerPlugin<Plugin<Call>>(settings.ringMethodChannel);
  const events = registerPlugin<Plugin<{ event: unknown }>>(settings.ringEventChannel);
  return {
    invoke: async (method, argument) => (await methods.invoke({ method, argument })).result,
    onCall(handler) {
      methods.addListener('message', ({ method, argument }) => handler(method, argument));
    },
    listen(listener) {
      const listening = events.addListener('message', ({ event }) => listener(event));
      return () => listening.then((subscription) => subscription.remove());
    },
  };
}

const none: RingChannel = {
  invoke: async () => {
    throw new Error('unavailable');
  },
  onCall() {},
  listen: () => () => {},
};

export const ringChannel = (): RingChannel =>
  Capacitor.isPluginAvailable(settings.ringMethodChannel) ? phone() : (simulated.ringChannel ?? none);
