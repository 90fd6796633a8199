import { settings } from '@/settings';
import type { PetImSocketChatEvent } from './pet_im_socket_service';

export type PetCallMode = 'audio' | 'video';

/** The argument of "/pet-manager/video-call". */
export interface PetVideoCallScreenConfig {
  /** Called: one's own user id. Calling: that of the other. */
  roomId: string;
  /** The other one's user id. */
  sendId: string;
  displayName: string;
  isCaller: boolean;
  mode: PetCallMode;
  /** Tells this call from others between the two; whoever is called learns it from the invitation's signal. */
  sessionId?: string;
  /** Signals that came while the call screen was still opening. */
  early?: readonly PetImSocketChatEvent[];
  /** The resident was calling the other one at the same moment, and needn't answer. */
  isAnswered?: boolean;
  /** The other one was calling, too, and that call has taken this one's place. */
  isCrossed?: boolean;
  /** What the resident has switched off, "audio" or "video"; it stays off in a call that takes this one's place. */
  off?: Set<string>;
}

export const callRoute = '/pet-manager/video-call';

export const iceServers = (): RTCIceServer[] =>
  settings.stunServers.map((server) => ({ urls: `stun:${server}` }));
