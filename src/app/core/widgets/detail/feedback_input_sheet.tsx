import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { countCharacters } from '@/app/core/utils/characters';
import { noticeText } from '@/app/core/utils/failure';
import { focusAtEnd } from '../element/focus_at_end';
import type { TextController } from '../element/text_controller';
import { TextField } from '../element/text_field';
import { toast } from '../toast';
import css from './feedback_block.module.css';

const maxLength = 50;

interface Props {
  /** Above the field, such as whom the message answers. */
  title?: string;
  hintText?: string;
  /** The toast for an empty message. */
  emptyText?: string;
  controller: TextController;
  /** Posts a message, and then empties the controller. */
  onSend: (text: string) => Promise<unknown>;
  close: () => void;
}

/** Texts that are being sent. Shared by all sheets, so that closing and reopening one can't send a text twice. */
const sending = observable.set<TextController>([], { deep: false });

/** A sheet for writing a message. It stays open, with its text, until the message has been posted. */
export const FeedbackInputSheet = observer(function FeedbackInputSheet(props: Props) {
  const { controller, onSend, close, hintText = '我要留言…', emptyText = '请输入留言内容' } = props;
  const isSending = sending.has(controller);
  const field = useRef<HTMLTextAreaElement>(null);
  const focus = () => focusAtEnd(field.current);
  const wasSending = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: at first, and again after each attempt
  useEffect(() => {
    if (isSending) wasSending.current = true;
    // An empty text means that the message was posted, perhaps by an earlier sheet that has been closed.
    else if (wasSending.current && !controller.text) close();
    else focus();
  }, [isSending]);

  const send = async () => {
    const text = controller.text.trim();
    if (!text) toast(emptyText);
    if (!text || isSending) return focus();
    runInAction(() => sending.add(controller));
    await onSend(text).catch((error) => toast(noticeText(error)));
    runInAction(() => sending.delete(controller));
  };

  return (
    <div className={css.writing}>
      <header>
        <button type="button" onClick={close}>
          取消
        </button>
        {props.title && <b className="cut">{props.title}</b>}
        <button type="button" aria-busy={isSending} onClick={send}>
          {isSending ? '发送中' : '发送'}
        </button>
      </header>
      <TextField
        controller={controller}
        focusNode={field}
        hintText={hintText}
        maxLength={maxLength}
        lines={2}
        // `onSend` empties the text after posting, which would also delete what was typed meanwhile.
        readOnly={isSending}
      />
      <span>{`${countCharacters(controller.text)}/${maxLength}`}</span>
    </div>
  );
});
