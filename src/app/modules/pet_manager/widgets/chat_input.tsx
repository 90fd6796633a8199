import { observer } from 'mobx-react-lite';
import { type CSSProperties, type KeyboardEvent, type RefObject, useEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { useController } from '@/app/core/navigation/use_controller';
import { fileAddress } from '@/app/core/utils/file_address';
import { isActionKey } from '@/app/core/utils/is_action_key';
import { Icon } from '@/app/core/widgets/icon';
import health from '@/assets/images/health_tab_health_d.svg?raw';
import mall from '@/assets/images/health_tab_mall_d.svg?raw';
import square from '@/assets/images/health_tab_square_d.svg?raw';
import album from '@/assets/images/pet/ic_chat_album.svg?raw';
import camera from '@/assets/images/pet/ic_chat_camera.svg?raw';
import file from '@/assets/images/pet/ic_chat_file.svg?raw';
import keyboard from '@/assets/images/pet/ic_chat_keyboard.svg?raw';
import mic from '@/assets/images/pet/ic_chat_mic.svg?raw';
import plus from '@/assets/images/pet/ic_chat_plus.svg?raw';
import send from '@/assets/images/pet/ic_chat_send.svg?raw';
import { clock } from '@/platform/clock';
import { isPictureFile } from '../controllers/pet_ai_chat';
import { PetManagerChatController } from '../controllers/pet_manager_chat_controller';
import css from './chat_input.module.css';
import { holdToTalk } from './hold_to_talk';

const topics = [
  { icon: health, text: '健康', message: '你想了解健康相关的内容' },
  { icon: mall, text: '商圈', message: '你想了解商圈相关的内容' },
  { icon: square, text: '广场', message: '你想了解广场相关的内容' },
];

const attachments = [
  { icon: camera, text: '相机', pick: 'pickImageFromCamera' },
  { icon: album, text: '相册', pick: 'pickImageFromAlbum' },
  { icon: file, text: '文件', pick: 'pickFileFromDevice' },
] as const;

/** Everything under the conversation: topics, the field or the button to hold, and what can be attached. */
export const ChatInput = observer(function ChatInput() {
  const page = useController(PetManagerChatController);
  const { chat, isVoiceMode, showAttachmentPanel, toggleVoiceMode } = page;
  const field = useRef<HTMLTextAreaElement>(null);
  const changeMode = () => {
    flushSync(toggleVoiceMode);
    // Phones open their keyboard only while the tap is being handled.
    field.current?.focus();
    field.current?.setSelectionRange(chat.inputText.length, chat.inputText.length);
  };
  return (
    <footer className={css.dock}>
      <PendingAttachment />
      <div className={css.topics}>
        {topics.map(({ icon, text, message }) => (
          <button
            key={text}
            type="button"
            className="reach"
            onClick={() => chat.receiveLocalSocketMessage(message)}
          >
            <Icon svg={icon} color="#759194" />
            {text}
          </button>
        ))}
      </div>
      <div className={css.write}>
        <button
          type="button"
          className={css.icon}
          aria-label={isVoiceMode ? '键盘' : '语音'}
          onClick={changeMode}
        >
          <Icon key={String(isVoiceMode)} svg={isVoiceMode ? keyboard : mic} />
        </button>
        {isVoiceMode ? <HoldToTalk /> : <QuestionField field={field} />}
        <SendButton />
      </div>
      <div className={css.attachments} data-open={showAttachmentPanel} inert={!showAttachmentPanel}>
        <div>
          {attachments.map(({ icon, text, pick }) => (
            <button key={text} type="button" onClick={() => page[pick]()}>
              <Icon svg={icon} color="var(--teal)" />
              {text}
            </button>
          ))}
        </div>
      </div>
    </footer>
  );
});

/** The picture or document that waits for its question. */
const PendingAttachment = observer(function PendingAttachment() {
  const { attachment, attach } = useController(PetManagerChatController).chat;
  if (!attachment) return null;
  return (
    <div className={css.pending}>
      {isPictureFile(attachment) ? (
        <img src={fileAddress(attachment)} alt="待发送的图片" />
      ) : (
        <span className={css.document}>
          <Icon svg={file} color="var(--teal)" />
          <span className="cut-2">{attachment.name || '未命名文件'}</span>
        </span>
      )}
      <button type="button" className="reach" aria-label="移除" onClick={() => attach()}>
        ×
      </button>
    </div>
  );
});

const QuestionField = observer(function QuestionField({
  field,
}: {
  field: RefObject<HTMLTextAreaElement | null>;
}) {
  const { chat, closeAttachmentPanel } = useController(PetManagerChatController);
  const sendOnEnter = (event: KeyboardEvent) => {
    if (!isActionKey(event)) return;
    event.preventDefault();
    chat.sendCurrentMessage();
  };
  return (
    // An invisible copy of the text behind the field makes it as high as its text.
    <div className={css.field} data-text={chat.inputText}>
      <textarea
        ref={field}
        rows={1}
        value={chat.inputText}
        placeholder="发消息或按住说话"
        enterKeyHint="send"
        // The phone's keyboard needs the room.
        onFocus={closeAttachmentPanel}
        onChange={(event) => chat.setInput(event.target.value)}
        onKeyDown={sendOnEnter}
      />
    </div>
  );
});

const HoldToTalk = observer(function HoldToTalk() {
  const { voice } = useController(PetManagerChatController).pet;
  // If a second finger taps 键盘, this button disappears while it is held. That ends the recording.
  useEffect(() => () => void voice.stopVoiceRecord(), [voice]);
  return (
    <button
      type="button"
      className={css.hold}
      data-recording={voice.isRecording || undefined}
      {...holdToTalk(voice.isRecording, voice.startVoiceRecord, voice.stopVoiceRecord)}
    >
      {voice.isRecording ? '正在录音…' : '按住说话'}
      <VoiceLevel />
    </button>
  );
});

/** Waves with the resident's voice. */
const VoiceLevel = observer(function VoiceLevel() {
  const { level } = useController(PetManagerChatController).pet.voice;
  return (
    <i className={css.level} style={{ '--level': level } as CSSProperties}>
      <i />
      <i />
      <i />
      <i />
      <i />
    </i>
  );
});

/** In milliseconds: after 发送 the button becomes 更多. A tap within this time was meant for 发送 and is ignored. */
const doubleTap = 500;

const SendButton = observer(function SendButton() {
  const { chat, isVoiceMode, openAttachmentPanel } = useController(PetManagerChatController);
  const hasText = chat.inputText.trim() !== '';
  // While the resident speaks, typed text is hidden and can't be sent.
  const isHidden = isVoiceMode && hasText;
  const canSend = !isHidden && (hasText || chat.attachment !== undefined);
  const sentAt = useRef(0);
  const onClick = () => {
    if (canSend) {
      sentAt.current = clock.now();
      chat.sendCurrentMessage();
    } else if (clock.now() - sentAt.current > doubleTap) openAttachmentPanel();
  };
  return (
    <button
      type="button"
      className={css.send}
      data-ready={canSend}
      aria-label={canSend ? '发送' : '更多'}
      // The keyboard stays: the field keeps the focus.
      onPointerDown={(event) => event.preventDefault()}
      onClick={onClick}
    >
      <Icon svg={plus} />
      <Icon svg={send} color="#fff" />
    </button>
  );
});
