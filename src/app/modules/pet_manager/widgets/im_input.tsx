/*
 * Builds the bar at the bottom of a chat and the panels that open below it. The text, the open
 * panel and the recording all live in `PetManagerImChatController`, which each part reads for
 * itself, so they agree without passing state around. The text field's element is shared by a ref:
 * the bar watches its focus and the emoji panel reads its caret. While a recording runs, the field
 * is read-only and the other buttons of the bar are disabled, so that only the microphone
 * responds.
 */
import { observer } from 'mobx-react-lite';
import { type PointerEvent, type RefObject, useEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { unit } from '@/app/core/theme/scaling';
import { emojis } from '@/app/core/utils/emojis';
import { TextField } from '@/app/core/widgets/element/text_field';
import { Icon } from '@/app/core/widgets/icon';
import album from '@/assets/images/pet/ic_chat_album.svg?raw';
import camera from '@/assets/images/pet/ic_chat_camera.svg?raw';
import file from '@/assets/images/pet/ic_chat_file.svg?raw';
import mic from '@/assets/images/pet/ic_chat_mic.svg?raw';
import plus from '@/assets/images/pet/ic_chat_plus.svg?raw';
import emoji from '@/assets/images/pet/ic_emoji.svg?raw';
import speaking from '@/assets/images/pet/ic_voice.svg?raw';
import cancel from '@/assets/images/pet/ic_voice_cancel.svg?raw';
import { PetManagerImChatController } from '../controllers/pet_manager_im_chat_controller';
import { holdToTalk } from './hold_to_talk';
import css from './im_input.module.css';

/** The input of a chat between residents: text, voice, emojis and attachments. */
export const ImInput = observer(function ImInput() {
  const page = useController(PetManagerImChatController);
  const { chat, panel, voice } = page;
  const field = useRef<HTMLInputElement>(null);
  // The phone's keyboard takes the panel's place.
  useEffect(() => {
    // Kept in a constant so that the cleanup removes the listener from the element that got it.
    const input = field.current;
    input?.addEventListener('focus', page.closePanel);
    return () => input?.removeEventListener('focus', page.closePanel);
  }, [page]);
  const toggle = (which: 'emoji' | 'attachments') => {
    // The field has to lose focus first. If it kept it, tapping it later would fire no focus
    // event, and the panel would stay open behind the keyboard.
    field.current?.blur();
    page.togglePanel(which);
  };
  return (
    <footer className={css.dock}>
      {voice.isRecording && <RecordStrip />}
      <div className={css.bar}>
        <HoldToTalk />
        <div className={css.field}>
          <TextField
            controller={chat.input}
            hintText="文明聊天，友善交友～"
            actionKey="send"
            focusNode={field}
            readOnly={voice.isRecording}
            onSubmitted={page.sendText}
          />
        </div>
        <button
          type="button"
          className={`reach ${css.ai}`}
          aria-label="宠物助手"
          disabled={voice.isRecording}
          onClick={() => nav.push('/pet-manager/chat')}
        >
          Ai
        </button>
        <button
          type="button"
          className={`reach ${css.icon}`}
          aria-label="表情"
          aria-pressed={panel === 'emoji'}
          disabled={voice.isRecording}
          onClick={() => toggle('emoji')}
        >
          <Icon svg={emoji} />
        </button>
        <button
          type="button"
          className={`reach ${css.icon}`}
          aria-label="更多"
          aria-pressed={panel === 'attachments'}
          disabled={voice.isRecording}
          onClick={() => toggle('attachments')}
        >
          <Icon svg={plus} color="var(--teal)" />
        </button>
      </div>
      {panel === 'emoji' && <EmojiPanel field={field} />}
      {panel === 'attachments' && (
        <div className={css.attachments}>
          <Attachment icon={camera} text="相机" onTap={page.takePhoto} />
          <Attachment icon={album} text="相册" onTap={page.pickPicture} />
          <Attachment icon={file} text="文件" onTap={page.pickFile} />
        </div>
      )}
    </footer>
  );
});

const Attachment = ({ icon, text, onTap }: { icon: string; text: string; onTap: () => void }) => (
  <button type="button" onClick={() => onTap()}>
    <Icon svg={icon} color="var(--teal)" />
    {text}
  </button>
);

const EmojiPanel = observer(function EmojiPanel({ field }: { field: RefObject<HTMLInputElement | null> }) {
  const { chat, sendText } = useController(PetManagerImChatController);
  /** Where the next emoji goes. Before iOS 18.4, `setSelectionRange` would focus the field and so close this panel. */
  const caret = useRef<number>(undefined);
  // Puts an emoji at the caret. With "ab", the caret at 1 and a sign of length 2, the text becomes
  // "a", the sign and "b", and the next emoji goes to 3. The first one replaces a selection,
  // because the rest begins at `selectionEnd`; later ones follow `caret`. If the text has become
  // shorter since, `slice` stops at its end and the emoji is appended.
  const insert = (sign: string) => {
    const input = field.current;
    if (!input) return;
    const { text } = chat.input;
    const start = caret.current ?? input.selectionStart ?? text.length;
    const after = text.slice(caret.current ?? input.selectionEnd ?? text.length);
    const put = () => {
      chat.input.text = text.slice(0, start) + sign + after;
    };
    // Draws the new text at once. Otherwise `scrollWidth` below would still be measured without
    // the emoji.
    flushSync(put);
    caret.current = start + sign.length;
    // Without the keyboard, the field doesn't follow its caret.
    if (!after) input.scrollLeft = input.scrollWidth;
  };
  return (
    <div className={css.emojis}>
      <div>
        {emojis.map(([sign, name]) => (
          <button key={sign} type="button" aria-label={name} onClick={() => insert(sign)}>
            {sign}
          </button>
        ))}
      </div>
      <footer>
        <button type="button" className="btn low" disabled={!chat.input.text.trim()} onClick={sendText}>
          发送
        </button>
      </footer>
    </div>
  );
});

const HoldToTalk = observer(function HoldToTalk() {
  const { voice, closePanel } = useController(PetManagerImChatController);
  // An open panel is closed before the recording begins.
  const start = () => {
    closePanel();
    voice.press();
  };
  // How far the finger is above the button's upper edge, in units of the design. With the edge at
  // 700, the finger at 600 and a `unit.w` of 2, that is 50; on the button itself it is zero or
  // less. `holdToTalk` captures the pointer, so moves keep arriving after the finger has left the
  // button.
  const move = (event: PointerEvent<HTMLButtonElement>) =>
    voice.move((event.currentTarget.getBoundingClientRect().top - event.clientY) / unit.w);
  return (
    <button
      type="button"
      className={`reach ${css.hold}`}
      aria-label="按住说话"
      data-recording={voice.isRecording || undefined}
      onPointerMove={move}
      {...holdToTalk(voice.isRecording, start, voice.release)}
    >
      <Icon svg={mic} color="currentColor" />
    </button>
  );
});

/**
 * Shown only during a recording. `seconds` is read in this observer alone, so the passing time
 * redraws the strip and not the whole input.
 */
const RecordStrip = observer(function RecordStrip() {
  const { isCancelling, seconds } = useController(PetManagerImChatController).voice;
  return (
    <div className={`num ${css.strip}`} data-cancel={isCancelling || undefined}>
      <Icon svg={isCancelling ? cancel : speaking} />
      <span>
        {/* Without the seconds: screen readers would say each of them, into the message. */}
        <output>{isCancelling ? '松开手指，取消发送' : '松开手指，发送'}</output>
        {!isCancelling && ` ${seconds}s`}
      </span>
    </div>
  );
});
