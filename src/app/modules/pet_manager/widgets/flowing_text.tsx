import { autorun } from 'mobx';
import { useLayoutEffect, useRef } from 'react';
import { charactersOf } from '@/app/core/utils/characters';
import { type PetChatMessage, waitingText } from '../data/pet_assistant_models';
import css from './flowing_text.module.css';

/** Characters per second: `pace`, and `hurry` more for each character that is still waiting. */
const pace = 30;
const hurry = 3;
/** How many of the newest characters are still fading in. */
const faint = 6;

interface Props {
  message: PetChatMessage;
  /** Called when the answer is complete and its whole text is visible. */
  onTold: (text: string) => void;
}

/**
 * Shows an answer character by character at an even pace, although it arrives in bursts. It writes to the DOM without
 * React, because only these characters change, sixty times a second.
 */
export function FlowingText({ message, onTold }: Props) {
  const settled = useRef<HTMLSpanElement>(null);
  const edge = useRef<HTMLSpanElement>(null);

  useLayoutEffect(() => {
    const places = [...(edge.current?.children ?? [])];
    const end = () => message.text.length + faint;
    let text = charactersOf('');
    // An answer that scrolls back into view shows its text so far at once.
    let head = message.text === waitingText ? 0 : end();
    let frame = 0;
    let last = 0;

    const write = () => {
      const full = Math.max(0, Math.floor(head) - faint);
      let at = text.containing(full)?.index ?? message.text.length;
      if (settled.current) settled.current.textContent = message.text.slice(0, at);
      for (const place of places) {
        const character = text.containing(at)?.segment ?? '';
        place.textContent = character;
        at += character.length;
      }
    };

    const step = (now: number) => {
      const seconds = Math.min(now - last, 100) / 1000;
      last = now;
      head = Math.min(end(), head + (pace + (end() - head) * hurry) * seconds);
      write();
      frame = head < end() ? requestAnimationFrame(step) : 0;
      if (!frame && message.isComplete) onTold(message.text);
    };

    const stop = autorun(() => {
      // Read in every run, so that completing the answer triggers another one, even without new text.
      const { isComplete } = message;
      text = charactersOf(message.text);
      const isBehind = head < end();
      head = Math.min(head, end());
      if (!isBehind) {
        write();
        if (isComplete) onTold(message.text);
      } else if (!frame) {
        last = performance.now();
        frame = requestAnimationFrame(step);
      }
    });
    return () => {
      stop();
      cancelAnimationFrame(frame);
    };
  }, [message, onTold]);

  return (
    <>
      <span ref={settled} />
      <span ref={edge} className={css.edge}>
        <span />
        <span />
        <span />
        <span />
        <span />
        <span />
      </span>
    </>
  );
}
