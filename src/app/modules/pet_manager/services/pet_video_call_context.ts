import { clock } from '@/platform/clock';
import { settings } from '@/settings';

export type PetCallMode = 'audio' | 'video';

/** Media settings, the same for every call. */
export const petVideoCallConfig = {
  iceServers: settings.stunServers.map((server) => `stun:${server}`),
  turnServers: [] as RTCIceServer[],
  width: 1280,
  height: 720,
  frameRate: 30,
};
export type PetVideoCallConfig = typeof petVideoCallConfig;

/** The argument of "/pet-manager/video-call". */
export interface PetVideoCallScreenConfig {
  /** Called: one's own user id. Calling: the id of the private chat. */
  roomId: string;
  /** The other one's user id. */
  sendId: string;
  displayName: string;
  isCaller: boolean;
  mode: PetCallMode;
  config: PetVideoCallConfig;
}

const pendingLifetime = 120_000;
const pending = new Map<string, number>();

/** Rooms whose invitation has just opened a call screen, so that the signal for it doesn't ring once more. */
export const PetPendingIncomingCallStore = {
  markIncoming(roomId: string) {
    if (roomId.trim()) pending.set(roomId, clock.now());
  },

  hasPending(roomId: string): boolean {
    const since = pending.get(roomId);
    if (since !== undefined && clock.now() - since <= pendingLifetime) return true;
    pending.delete(roomId);
    return false;
  },

  consume(roomId: string): boolean {
    return PetPendingIncomingCallStore.hasPending(roomId) && pending.delete(roomId);
  },
};

interface LaunchContext {
  peerId: string;
  sessionId?: string;
}

const launches = new Map<string, LaunchContext>();

/** What the call screen has to know about a call besides its argument, by room. */
export const PetVideoCallLaunchContextStore = {
  put(roomId: string, peerId: string, sessionId?: string) {
    if (roomId.trim() && peerId.trim()) launches.set(roomId, { peerId, sessionId });
  },
  getPeerId: (roomId: string) => launches.get(roomId)?.peerId,
  getSessionId: (roomId: string) => launches.get(roomId)?.sessionId,
  remove(roomId: string) {
    launches.delete(roomId);
  },
};
