import { registerPlugin } from '@capacitor/core';
import { isInForeground, onForegroundChange } from './app_lifecycle';
import { clock } from './clock';
import { systemName } from './native';

interface Notice {
  title: string;
  text: string;
}

/** Only Androids have `play` and `stop`. On iPhones, `show` makes a sound. */
const phone = registerPlugin<{
  play(): Promise<void>;
  stop(): Promise<void>;
  show(notice: Notice): Promise<void>;
  hide(): Promise<void>;
}>('Ringtone');

/**
 * Rings and vibrates until the returned function is called. While the app isn't in front, the phone also shows `notice`.
 * Androids ring as for a telephone call: with the resident's ring tone, and not at all on silent.
 */
export function ring(notice: Notice): () => void {
  const system = systemName();
  if (system === 'Web') return playNotes();
  const silence = system === 'Android' ? playTone() : undefined;
  let end: (() => void) | undefined;
  const follow = (isInFront: boolean) => {
    end?.();
    if (!isInFront) end = show(notice);
    else end = system === 'iOS' ? playNotes() : undefined;
  };
  follow(isInForeground());
  const unfollow = onForegroundChange(follow);
  return () => {
    unfollow();
    end?.();
    silence?.();
  };
}

/** Again and again, so that its banner stays, and iPhones ring on: in the background, they play no sound of the page. */
function show(notice: Notice): () => void {
  phone.show(notice);
  const cancel = clock.every(3000, () => phone.show(notice));
  return () => {
    cancel();
    phone.hide();
  };
}

function playTone(): () => void {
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
