export interface Sound {
  /** Milliseconds. */
  duration: number;
  /** Resolves at the end of the sound, or when `stop` is called. */
  play(): Promise<void>;
  stop(): void;
}

/** Seconds. Limits `duration`, which is infinite for recordings that don't say how long they are. */
const longest = 180;

/** Rejects if the phone can't play the bytes. */
export async function openSound(bytes: Uint8Array<ArrayBuffer>): Promise<Sound> {
  const address = URL.createObjectURL(new Blob([bytes], { type: 'audio/mpeg' }));
  const player = new Audio(address);
  let end = () => {};
  try {
    await new Promise((resolve, reject) => {
      player.onloadedmetadata = resolve;
      player.onerror = () => reject(player.error);
    });
  } catch (error) {
    URL.revokeObjectURL(address);
    throw error;
  }
  return {
    duration: Math.min(player.duration, longest) * 1000,
    async play() {
      try {
        await new Promise<void>((resolve, reject) => {
          end = resolve;
          player.onended = () => resolve();
          player.onerror = () => resolve();
          player.play().catch(reject);
        });
      } finally {
        URL.revokeObjectURL(address);
      }
    },
    stop() {
      player.pause();
      end();
    },
  };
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
      if (from !== undefined) player.currentTime = from;
      return player.play();
    },
    pause: () => player.pause(),
  };
}
