import { clock } from '@/platform/clock';

const quiet = -42;
const patience = 8000;
const pause = 3000;
const shortest = 1200;
/** In milliseconds: ends a recording in which steady noise, such as a television, leaves no pause. */
const longest = 60_000;
/** How far a voice falls below its loudest moment while it speaks on: 9 dB on the scale of `amplitudeOf`. */
const range = 20;

/** How loud a frame of 16-bit sound is: 0 at its loudest, -160 in silence. */
export function amplitudeOf(frame: Uint8Array): number {
  const samples = new DataView(frame.buffer, frame.byteOffset, frame.byteLength);
  let peak = 0;
  for (let at = 0; at + 1 < frame.byteLength; at += 2)
    peak = Math.max(peak, Math.abs(samples.getInt16(at, true)));
  // The thresholds are tuned to this scale, which is steeper than decibels.
  return peak === 0 ? -160 : 20 * Math.log(peak / 32768);
}

/** Ends a hands-free recording: "stop" when the resident has finished speaking, "cancel" when they never began. */
export class SpeechGate {
  hasHeardSpeech = false;
  private readonly startedAt = clock.now();
  private lastSpeechAt = this.startedAt;
  private before = -160;
  /** For two frames in a row, unlike a knock. */
  private loudest = -160;
  /** When a sound was last about as loud as the loudest one. */
  private lastVoiceAt = this.startedAt;

  /** The server has understood words. From a soft voice, nothing else shows that the resident is speaking. */
  hearWords() {
    this.hasHeardSpeech = true;
    // If they were much softer than the voice before, they may come from a television.
    this.lastSpeechAt = Math.max(this.lastSpeechAt, this.lastVoiceAt);
  }

  judge(amplitude: number): 'stop' | 'cancel' | undefined {
    const now = clock.now();
    this.loudest = Math.max(this.loudest, Math.min(amplitude, this.before));
    this.before = amplitude;
    if (amplitude > this.loudest - range) this.lastVoiceAt = now;
    if (this.hasHeardSpeech && now - this.startedAt >= longest) return 'stop';
    if (amplitude > quiet) {
      this.hasHeardSpeech = true;
      this.lastSpeechAt = now;
      return undefined;
    }
    if (!this.hasHeardSpeech) return now - this.startedAt >= patience ? 'cancel' : undefined;
    const isOver = now - this.startedAt >= shortest && now - this.lastSpeechAt >= pause;
    return isOver ? 'stop' : undefined;
  }
}
