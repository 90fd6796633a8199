import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { countCharacters } from '@/app/core/utils/characters';
import { noticeText } from '@/app/core/utils/failure';
import type { TextController } from '../element/text_controller';
import { TextField } from '../element/text_field';
import { toast } from '../toast';
import css from './feedback_block.module.css';

const maxLength = 50;

interface Props {
  /** Above the field, such as whom the message answers. */
  title?: string;
  hintText?: string;
  /** What is said to somebody who sends nothing. */
  emptyText?: string;
  controller: TextController;
  /** Posts a message, and then empties the controller. */
  onSend: (text: string) => Promise<unknown>;
  close: () => void;
}

/** Whose message is on its way: who closes the sheet meanwhile and opens it again doesn't send it twice. */
const sending = observable.set<TextController>([], { deep: false });

/** Where a message is written. It stays open, text and all, until the message has been posted. */
export const FeedbackInputSheet = observer(function FeedbackInputSheet(props: Props) {
  const { controller, onSend, close, hintText = '我要留言…', emptyText = '请输入留言内容' } = props;
  const isSending = sending.has(controller);
  const field = useRef<HTMLElement>(null);
  // The sheet is still below the screen's edge; scrolling to the field would tear it up.
  const focus = () => field.current?.focus({ preventScroll: true });
  // biome-ignore lint/correctness/useExhaustiveDependencies: at first, and again after a refusal
  useEffect(() => {
    if (!isSending) return focus();
    // Posted, also by a sheet that was closed meanwhile.
    return () => {
      if (!controller.text) close();
    };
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
        // The page empties the text once it is posted, with whatever came after it.
        readOnly={isSending}
      />
      <span>{`${countCharacters(controller.text)}/${maxLength}`}</span>
    </div>
  );
});
