export interface Sound {
  /** Milliseconds. */
  duration: number;
  /** Completes at its end, or when `stop` cuts it off. */
  play(): Promise<void>;
  stop(): void;
}

/** Seconds; some recordings don't say how long they are. */
const longest = 180;

/** Fails when the bytes are no sound that the phone can play. */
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
  /** From that second, or from where it was paused. Fails when the phone can't fetch or play it. */
  play(from?: number): Promise<void>;
  pause(): void;
}

/** Plays from an address while the rest is still on its way. */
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
