import { Capacitor, registerPlugin } from '@capacitor/core';
import { settings } from '@/settings';
import { simulated } from './simulated';

/** The way to the software of the ring's maker on the phone. It carries plain JSON values. */
export interface RingChannel {
  invoke(method: string, argument?: unknown): Promise<unknown>;
  /** Takes the calls that the ring's software makes into the app. */
  onCall(handler: (method: string, argument: unknown) => void): void;
  /** Answers how to stop listening. */
  listen(listener: (event: unknown) => void): () => void;
}

interface Call {
  method: string;
  argument?: unknown;
}

/**
 * On the phone each channel is a plugin of the shell with the channel's name, which comes with the maker's software;
 * without it, calls fail as unavailable. Both send what they have to say as "message" events.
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
