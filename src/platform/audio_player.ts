import { toBase64 } from './base64';

/**
 * The address at which players find a sound that is a file. Pictures have shorter ones ("blob:"), but some iPhones wait
 * for ever for a sound from there.
 */
export const soundAddress = async (sound: Blob) =>
  `data:${sound.type};base64,${toBase64(new Uint8Array(await sound.arrayBuffer()))}`;

export interface Sound {
  /** Milliseconds. */
  duration: number;
  /** Resolves at the end of the sound, or when `stop` is called. */
  play(): Promise<void>;
  stop(): void;
}

/** Seconds. Limits `duration`, which is infinite for recordings that don't say how long they are. */
const longest = 180;

/** Opens an MP3 in base64. Rejects if the phone can't play it. */
export async function openSound(mp3: string): Promise<Sound> {
  const player = new Audio(`data:audio/mpeg;base64,${mp3}`);
  let end = () => {};
  await new Promise((resolve, reject) => {
    player.onloadedmetadata = resolve;
    player.onerror = () => reject(player.error);
  });
  return {
    duration: Math.min(player.duration, longest) * 1000,
    play: () =>
      new Promise((resolve, reject) => {
        end = resolve;
        player.onended = () => resolve();
        player.onerror = () => resolve();
        player.play().catch(reject);
      }),
    stop() {
      stayPaused(player);
      end();
    },
  };
}

/** After a phone call or an alarm, Android goes on with all sounds that it had interrupted, even if they have ended since. */
function stayPaused(player: HTMLMediaElement) {
  player.pause();
  player.onplay = () => player.pause();
}

export interface Player {
  /** Plays from the given second, or from where it was paused. Rejects if the sound can't be loaded or played. */
  play(from?: number): Promise<void>;
  pause(): void;
}

/** Plays a sound from its URL, without waiting for all of it to load. */
export function openPlayer(address: string, onEnd: () => void): Player {
  const player = new Audio(address);
  player.onended = onEnd;
  return {
    play(from) {
      player.onplay = null;
      if (from !== undefined) player.currentTime = from;
      return player.play();
    },
    pause: () => stayPaused(player),
  };
}
