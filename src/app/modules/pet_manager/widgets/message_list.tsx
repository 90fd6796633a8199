import { observer } from 'mobx-react-lite';
import { type UIEvent, useLayoutEffect, useRef } from 'react';
import { animate } from '@/app/core/navigation/transitions';
import { useController } from '@/app/core/navigation/use_controller';
import { ErrorState } from '@/app/core/widgets/states';
import mascot from '@/assets/images/pet/ic_mascot_chat.webp';
import { PetManagerChatController } from '../controllers/pet_manager_chat_controller';
import type { PetChatMessage } from '../data/pet_assistant_models';
import css from './message_list.module.css';
import { PetChatBubble } from './pet_common_widgets';
import { useSteadyReading } from './use_steady_reading';

const keys = new WeakMap<PetChatMessage, number>();
let lastKey = 0;

/** Counts up, and stays the same while an answer gets its id from the server. */
function keyOf(message: PetChatMessage): number {
  const key = keys.get(message) ?? ++lastKey;
  keys.set(message, key);
  return key;
}

/**
 * The bubbles. The list counts its scroll position from the bottom: growing answers push the conversation up without
 * a hand on the scroll bar, and older messages that arrive on top move nothing.
 */
export const MessageList = observer(function MessageList() {
  const { chat, open, loadAhead, loadOlder } = useController(PetManagerChatController);
  const scroller = useRef<HTMLDivElement>(null);
  useSteadyReading(scroller);
  const last = chat.chatMessages.at(-1);
  const newest = last ? keyOf(last) : 0;
  const seen = useRef(0);

  // Each new message brings the resident back down; one that is taken back doesn't.
  useLayoutEffect(() => {
    const list = scroller.current;
    const isNew = newest > seen.current;
    seen.current = Math.max(seen.current, newest);
    if (!list?.scrollTop || !isNew) return;
    const distance = Math.min(-list.scrollTop, list.clientHeight);
    // At once, because a list that grows below what is read would stop a scroll on its way; only the eye travels.
    list.scrollTop = 0;
    const from = { transform: `translateY(${distance}px)` };
    animate(list.firstElementChild, [from, { transform: 'none' }], 320).then((motion) => motion?.cancel());
  }, [newest]);

  // A screen ahead, so that the resident never waits for the past.
  const lookAhead = (list: HTMLElement) => {
    const above = list.scrollHeight - list.clientHeight + list.scrollTop;
    if (above < list.clientHeight) loadAhead();
  };
  // Each page may be too short to fill the screen.
  useLayoutEffect(() => {
    if (scroller.current) lookAhead(scroller.current);
  });

  const onScroll = ({ currentTarget: list }: UIEvent<HTMLElement>) => {
    list.toggleAttribute('data-reading', list.scrollTop < 0);
    lookAhead(list);
  };

  return (
    <div ref={scroller} className={css.list} onScroll={onScroll}>
      <div className={css.messages} data-resumed={chat.isResumed}>
        {chat.hasFailed && <ErrorState reason={chat.failure || undefined} onRetry={open} />}
        {chat.chatMessages.length === 0 && !chat.hasFailed && (chat.isOpening ? <Bones /> : <WelcomeCard />)}
        {chat.hasOlder && (
          <button type="button" className={css.older} disabled={chat.isLoadingHistory} onClick={loadOlder}>
            {chat.isLoadingHistory ? <i className="spin" /> : '查看更早的消息'}
          </button>
        )}
        {chat.chatMessages.map((message, place) => (
          <Message key={keyOf(message)} message={message} isAnswer={chat.isAnswer(place)} />
        ))}
      </div>
    </div>
  );
});

interface MessageProps {
  message: PetChatMessage;
  /** There is a question that can be asked again. */
  isAnswer: boolean;
}

const Message = observer(function Message({ message, isAnswer }: MessageProps) {
  const { chat, pet } = useController(PetManagerChatController);
  const key = String(keyOf(message));
  return (
    <PetChatBubble
      message={message}
      isSpeaking={pet.speech.isSpeechOutputActive && pet.speech.speakingMessageKey === key}
      onSpeak={() => pet.speech.toggleSpeechOutput(message.text, message.audio, key)}
      onRegenerate={isAnswer ? () => chat.regenerateAnswer(message) : undefined}
    />
  );
});

const Bones = () => (
  <div className={css.bones} role="progressbar" aria-label="加载中">
    <i className="bone" />
    <i className="bone" />
    <i className="bone" />
  </div>
);

const WelcomeCard = () => (
  <section className={`panel ${css.welcome}`}>
    <img src={mascot} alt="" />
    <div>
      <b>Hi，我是宠物助手</b>
      <p>健康、生活、点单、景点推荐都可以问我。</p>
    </div>
  </section>
);
