import { clock } from './clock';

/** In Hz. */
const notes = [659, 880];

/** Rings and vibrates until the returned function is called. */
export function ring(): () => void {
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
