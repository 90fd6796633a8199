import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { services } from '@/app/core/services';
import { copyText } from '@/app/core/utils/outside_apps';
import { Icon } from '@/app/core/widgets/icon';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { showPictures } from '@/app/core/widgets/picture/picture_viewer';
import { UserAvatar } from '@/app/core/widgets/user/user_avatar';
import { TokenService } from '@/app/data/services/token_service';
import file from '@/assets/images/pet/ic_chat_file.svg?raw';
import { clock } from '@/platform/clock';
import { shareText } from '@/platform/share';
import type { PetChatMessage } from '../data/pet_assistant_models';
import { AiCardCarousel } from './ai_card_carousel';
import { FlowingText } from './flowing_text';
import css from './pet_common_widgets.module.css';
import { SmoothHeight } from './smooth_height';

/** In milliseconds: how long a message counts as new. New ones move into place. */
const freshness = 1000;

interface BubbleProps {
  message: PetChatMessage;
  /** This answer is being read aloud. */
  isSpeaking: boolean;
  onSpeak: () => void;
  /** Missing if the message doesn't answer a question. */
  onRegenerate?: () => void;
}

/** One message of the chat with the assistant. */
export function PetChatBubble(props: BubbleProps) {
  const { message, onRegenerate } = props;
  // Only new messages move into place, not those that scroll back into view.
  const [isArriving] = useState(
    () => message.messageId === '' && clock.now() - message.time.getTime() < freshness,
  );
  const kind = onRegenerate ? 'answer' : message.role;
  return (
    <div className={css.row} data-arriving={isArriving ? kind : undefined}>
      <div>{message.role === 'user' ? <Question message={message} /> : <Answer {...props} />}</div>
    </div>
  );
}

const Question = observer(function Question({ message }: Pick<BubbleProps, 'message'>) {
  const { words, imagePath = '', fileName } = message;
  return (
    <article className="talk me" aria-label="我">
      <div className="say">
        <div className={`bubble ${css.question}`}>
          {imagePath && (
            <button
              type="button"
              className={css.picture}
              aria-label="图片"
              onClick={() => showPictures([imagePath])}
            >
              <img src={imagePath} alt="" />
            </button>
          )}
          {fileName && (
            <span className={css.file}>
              <Icon svg={file} color="currentColor" />
              <span className="cut-2">{fileName}</span>
            </span>
          )}
          {words && <p className={css.text}>{words}</p>}
        </div>
      </div>
      <span className={`who ${css.own}`}>
        <UserAvatar user={services.maybe(TokenService)?.userInfo} size={36} />
      </span>
    </article>
  );
});

const Answer = observer(function Answer(props: BubbleProps) {
  const { message } = props;
  const { isComplete, failure } = message;
  // The last text that `FlowingText` has shown completely: it may still be writing when the answer is complete.
  const [isToldFor, setToldFor] = useState(isComplete ? message.text : undefined);
  // Only an answer that arrives while it is shown needs `FlowingText` and animations. The others are drawn faster.
  const [flows, setFlows] = useState(!isComplete);
  if (!isComplete && !flows) setFlows(true);
  const isTold = isComplete && isToldFor === message.text;
  const hasWords = message.text.trim() !== '';
  return (
    // Screen readers wait while it is busy, then read the whole answer instead of single characters.
    <article className="talk" aria-label="小屿" aria-busy={flows && !isTold}>
      <span className={`who ${css.pet}`} />
      <div className="say">
        <div className="bubble">
          <SmoothHeight isWatched={flows}>
            <p className={css.text}>
              {(hasWords || !failure) && <i className="ai">AI</i>}
              {flows && !isTold ? <FlowingText message={message} onTold={setToldFor} /> : message.text}
              {!hasWords && failure}
            </p>
            {hasWords && failure && (
              <p className={`${css.broken} ${flows ? css.appearing : ''}`} role="alert">
                以上内容不完整：{failure}
              </p>
            )}
            {isTold && message.cards.length > 0 && <AiCardCarousel cards={message.cards} />}
            {isTold && !failure && (hasWords || message.cards.length > 0) && (
              <p className={`fine ${flows ? css.appearing : ''}`}>
                本回答由AI生成，仅供参考。若涉及医疗等人身安全问题，请咨询医生后再进行处理。
              </p>
            )}
          </SmoothHeight>
        </div>
        <Actions {...props} />
      </div>
    </article>
  );
});

/** What the resident can do with an answer. Most of it has to wait until the answer is complete. */
const Actions = observer(function Actions({ message, isSpeaking, onSpeak, onRegenerate }: BubbleProps) {
  const { text, quote, audio, isComplete } = message;
  const hasWords = text.trim() !== '';
  const onceComplete = (action: () => void) => (isComplete ? action : undefined);
  return (
    <div className="acts">
      {hasWords && (
        <ActionIcon icon="copy" label="复制" onTap={() => copyText(quote, '已复制', msgSnackbar)} />
      )}
      {(hasWords || audio) && (
        <ActionIcon
          icon="read"
          label={isSpeaking ? '停止朗读' : '朗读'}
          isActive={isSpeaking}
          onTap={onceComplete(onSpeak)}
        />
      )}
      {hasWords && (
        <ActionIcon icon="share" label="分享" onTap={onceComplete(() => shareAnswer(quote.trim()))} />
      )}
      {onRegenerate && <ActionIcon icon="again" label="重新回答" onTap={onceComplete(onRegenerate)} />}
      {!isComplete && <i className={`spin ${css.spin}`} role="progressbar" aria-label="正在回答" />}
    </div>
  );
});

interface ActionIconProps {
  icon: 'copy' | 'read' | 'share' | 'again';
  label: string;
  /** Its action is running. The button pulses meanwhile. */
  isActive?: boolean;
  onTap?: () => void;
}

const ActionIcon = ({ icon, label, isActive, onTap }: ActionIconProps) => (
  <button
    type="button"
    className={`${css.action} ${css[icon]}`}
    aria-label={label}
    aria-pressed={isActive}
    disabled={!onTap}
    onClick={onTap}
  />
);

async function shareAnswer(text: string) {
  try {
    if (!(await shareText(text))) await copyText(text, '已复制，可以粘贴给好友', msgSnackbar);
  } catch {
    msgSnackbar('分享失败，请重试');
  }
}
