/*
 * Shows the conversation with the assistant as a scrolling list. `MessageList` takes messages and
 * loading state from `PetManagerChatController`, and `Message` connects each bubble to reading
 * aloud and to answering again. Both share the numbers from `keyOf` only indirectly: the speech
 * controller remembers the key it was given, and the bubble with the same key shows as speaking.
 */
import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { ChatList } from '@/app/core/widgets/chat_list';
import { ErrorState } from '@/app/core/widgets/states';
import mascot from '@/assets/images/pet/ic_mascot_chat.webp';
import { PetManagerChatController } from '../controllers/pet_manager_chat_controller';
import type { PetChatMessage } from '../data/pet_assistant_models';
import css from './message_list.module.css';
import { PetChatBubble } from './pet_common_widgets';

/**
 * Keyed by the message object itself, so a message must stay the same object to keep its number.
 * Being weak, the map doesn't hold on to messages that are gone.
 */
const keys = new WeakMap<PetChatMessage, number>();
let lastKey = 0;

/** The key of a message for reading it aloud. `messageId` is no use: an answer only gets one when it is complete. */
function keyOf(message: PetChatMessage): number {
  // The first message asked about gets 1, the next 2. Asking again returns the same number.
  const key = keys.get(message) ?? ++lastKey;
  keys.set(message, key);
  return key;
}

/** The messages of the chat, with a button for older ones above them. */
export const MessageList = observer(function MessageList() {
  const { chat, open, loadAhead, loadOlder } = useController(PetManagerChatController);
  // A failure hides both the placeholder and the welcome. Without one, an empty chat shows the
  // placeholder while it opens, then the welcome.
  const header = (
    <>
      {chat.hasFailed && <ErrorState reason={chat.failure || undefined} onRetry={open} />}
      {chat.chatMessages.length === 0 && !chat.hasFailed && (chat.isOpening ? <Bones /> : <WelcomeCard />)}
      {chat.hasOlder && (
        <button type="button" className={css.older} disabled={chat.isLoadingHistory} onClick={loadOlder}>
          {chat.isLoadingHistory ? <i className="spin" /> : '查看更早的消息'}
        </button>
      )}
    </>
  );
  return (
    <ChatList
      items={chat.chatMessages}
      itemBuilder={(message, place) => <Message message={message} place={place} />}
      header={header}
      startsAtBottom={chat.isResumed}
      onNearStart={loadAhead}
      // A conversation that looks new may have messages: one whose last answer has no text is opened empty.
      onRefresh={chat.hasOlder || (chat.isNew && !chat.isOpening) ? loadOlder : undefined}
    />
  );
});

interface MessageProps {
  message: PetChatMessage;
  place: number;
}

/**
 * Observes the speech state for one message, so the list needn't be redrawn when reading starts or
 * stops. `place` is its index, by which the chat tells whether it can be answered again.
 */
const Message = observer(function Message({ message, place }: MessageProps) {
  const { chat, pet } = useController(PetManagerChatController);
  const key = String(keyOf(message));
  return (
    <PetChatBubble
      message={message}
      isSpeaking={pet.speech.isSpeechOutputActive && pet.speech.speakingMessageKey === key}
      onSpeak={() => pet.speech.toggleSpeechOutput(message.quote, message.audio, key)}
      onRegenerate={chat.isAnswer(place) ? () => chat.regenerateAnswer(message) : undefined}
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
