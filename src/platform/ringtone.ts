import { registerPlugin } from '@capacitor/core';
import { clock } from './clock';
import { systemName } from './native';

/** Only on Android. */
const phone = registerPlugin<{ play(): Promise<void>; stop(): Promise<void> }>('Ringtone');

/**
 * Rings and vibrates until the returned function is called. Androids do so as for a telephone call: with the resident's
 * ring tone, and not at all on silent.
 */
export function ring(): () => void {
  if (systemName() !== 'Android') return playNotes();
  // Fails without a ring tone that the app may read.
  const silence = phone.play().then(() => undefined, playNotes);
  return () => {
    phone.stop();
    silence.then((stop) => stop?.());
  };
}

/** In Hz. */
const notes = [659, 880];

function playNotes(): () => void {
  if (!('AudioContext' in globalThis)) return () => {};
  const context = new AudioContext();
  const play = () => {
    navigator.vibrate?.([400, 200, 400]);
    for (const [i, pitch] of [...notes, ...notes].entries()) {
      const at = context.currentTime + i * 0.3;
      const tone = new OscillatorNode(context, { frequency: pitch });
      const volume = new GainNode(context, { gain: 0 });
      // The loudest would be 1, but the tone before still sounds a little.
      volume.gain.setValueAtTime(0.9, at);
      volume.gain.exponentialRampToValueAtTime(0.001, at + 0.6);
      tone.connect(volume).connect(context.destination);
      tone.start(at);
      tone.stop(at + 0.6);
    }
  };
  play();
  const cancel = clock.every(3000, play);
  return () => {
    cancel();
    navigator.vibrate?.(0);
    if (context.state !== 'closed') context.close();
  };
}
