import { settings } from '@/settings';
import type { PetImSocketChatEvent } from './pet_im_socket_service';

export type PetCallMode = 'audio' | 'video';

/** The argument of "/pet-manager/video-call". */
export interface PetVideoCallScreenConfig {
  /** The user id of the resident who is called, on both phones. */
  roomId: string;
  /** The other one's user id. */
  sendId: string;
  displayName: string;
  isCaller: boolean;
  mode: PetCallMode;
  /** Identifies this call among those between the two. The called phone learns it from the "invite" signal. */
  sessionId?: string;
  /** Signals that came while the call screen was still opening. */
  early?: readonly PetImSocketChatEvent[];
  /** Both were calling each other, so this call is accepted without the resident's tap. */
  isAnswered?: boolean;
  /** Both were calling each other, and the other resident's call has replaced this one. */
  isCrossed?: boolean;
  /** Set when the call has ended. Its page closes half a second later. */
  isOver?: boolean;
  /** What the resident has switched off, "audio" or "video". A call that replaces this one takes it over. */
  switchedOff?: Set<string>;
}

export const callRoute = '/pet-manager/video-call';

export const iceServers = (): RTCIceServer[] =>
  settings.stunServers.map((server) => ({
    urls: /^(stun|turn)s?:/.test(server) ? server : `stun:${server}`,
    username: settings.turnUser,
    credential: settings.turnPassword,
  }));
