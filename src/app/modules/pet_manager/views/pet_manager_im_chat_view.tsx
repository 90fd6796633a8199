/*
 * Shows a chat with one person or a group: a bar with the peer, the messages and the input. The
 * controller's `chat` holds the peer and the messages, and the parts of the page read it
 * separately as observers. A group gets a settings button in the bar, a single peer a call button.
 */
import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { BackButton } from '@/app/core/widgets/back_button';
import { ChatList } from '@/app/core/widgets/chat_list';
import { Icon } from '@/app/core/widgets/icon';
import { EmptyState, ErrorState } from '@/app/core/widgets/states';
import phone from '@/assets/images/pet/ic_call.svg?raw';
import more from '@/assets/images/pet/ic_more_dots.svg?raw';
import { PetManagerImChatController } from '../controllers/pet_manager_im_chat_controller';
import type { PetImMessage } from '../data/pet_chat_models';
import { askCallMode } from '../widgets/call_sheet';
import { ImBubble } from '../widgets/im_bubble';
import { ImFace } from '../widgets/im_face';
import { ImInput } from '../widgets/im_input';
import css from './pet_manager_im_chat_view.module.css';

/**
 * Kept outside the component so that ChatList is given the same function on every draw.
 */
const isMine = (message: PetImMessage) => message.isMine;

/** The chat with another resident or a group. */
export const PetManagerImChatView = observer(function PetManagerImChatView() {
  // `load` serves pulling to refresh here and the retry button in `Beginning`, while older
  // messages come through `chat.loadOlder` as the reader nears the start.
  const { chat, load, openGroupSettings } = useController(PetManagerImChatController);
  const { peer, messages } = chat;
  return (
    <div className={`screen ${css.page}`}>
      <header className={css.bar}>
        <BackButton />
        <ImFace url={peer.avatar} />
        <h1 className="grow cut">{peer.name}</h1>
        {peer.isGroup ? (
          <button type="button" className={css.icon} aria-label="群聊设置" onClick={openGroupSettings}>
            <Icon svg={more} />
          </button>
        ) : (
          <CallButton />
        )}
      </header>
      <ChatList
        items={messages}
        itemBuilder={(message) => <ImBubble message={message} />}
        scrollsDown={isMine}
        onNearStart={chat.loadOlder}
        onRefresh={load}
        startsAtBottom={messages.length > 0}
        header={<Beginning />}
      />
      <ImInput />
    </div>
  );
});

/**
 * Shows that the history is loading, has failed to load or is empty. Also appears above messages that were sent before
 * it was loaded, so that the resident can still retry.
 */
const Beginning = observer(function Beginning() {
  // The spinner and the error need `hasHistory` to be false, so reloading a chat whose history is
  // already there shows neither above its messages.
  const { chat, load } = useController(PetManagerImChatController);
  // Loading is tested before failure, so a retry shows the spinner even if the earlier failure is
  // still set.
  if (!chat.hasHistory && chat.isLoading)
    return <i className={`spin ${css.wait}`} role="progressbar" aria-label="加载中" />;
  if (!chat.hasHistory && chat.failure)
    return <ErrorState title="消息加载失败" reason={chat.failure} onRetry={load} />;
  // Reached once there is history, or when nothing is loading and nothing has failed. With
  // messages present this is false, which React draws as nothing.
  return chat.messages.length === 0 && <EmptyState text="暂无聊天内容" />;
});

/**
 * Asks for the kind of call first and starts it only when one was chosen. The button is disabled
 * and spins while `call` itself runs.
 */
const CallButton = observer(function CallButton() {
  const { call } = useController(PetManagerImChatController);
  const ask = async () => {
    const mode = await askCallMode();
    // Without a chosen mode no call is made.
    if (mode) call(mode);
  };
  return (
    <button type="button" className={css.icon} aria-label="通话" disabled={call.isRunning} onClick={ask}>
      {call.isRunning ? <i className="spin" /> : <Icon svg={phone} />}
    </button>
  );
});
