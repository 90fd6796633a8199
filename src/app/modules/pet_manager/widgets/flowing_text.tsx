import { autorun } from 'mobx';
import { useLayoutEffect, useRef } from 'react';
import { charactersOf } from '@/app/core/utils/characters';
import { type PetChatMessage, waitingText } from '../data/pet_assistant_models';
import css from './flowing_text.module.css';

/** Characters a second: this many, and more the more are waiting. */
const pace = 30;
const hurry = 3;
/** So many of the newest characters are still on their way from faint to full. */
const faint = 6;

interface Props {
  message: PetChatMessage;
  /** The whole text is in view. */
  onTold: (text: string) => void;
}

/**
 * Answers arrive in gusts; here they flow. The text is written past React: it happens sixty times a second, and
 * nothing but these characters changes.
 */
export function FlowingText({ message, onTold }: Props) {
  const settled = useRef<HTMLSpanElement>(null);
  const edge = useRef<HTMLSpanElement>(null);

  useLayoutEffect(() => {
    const places = [...(edge.current?.children ?? [])];
    const end = () => message.text.length + faint;
    let text = charactersOf('');
    // An answer that is scrolled back into view goes on where it was.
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
      // Read each time: the end may come long after the last character.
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
