import { observer } from 'mobx-react-lite';
import type { CSSProperties } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { Icon } from '@/app/core/widgets/icon';
import { toast } from '@/app/core/widgets/toast';
import { TokenService } from '@/app/data/services/token_service';
import document from '@/assets/images/pet/ic_file.svg?raw';
import mic from '@/assets/images/pet/ic_voice.svg?raw';
import { openOutside } from '@/platform/app_info';
import { PetManagerImChatController } from '../controllers/pet_manager_im_chat_controller';
import { isWebAddress } from '../data/pet_assistant_models';
import type { PetImMessage } from '../data/pet_chat_models';
import { shownTime } from '../data/shown_time';
import css from './im_bubble.module.css';
import { ImFace } from './im_face';
import { ImPicture } from './im_picture';

/** One message of a chat between residents. */
export const ImBubble = observer(function ImBubble({ message }: { message: PetImMessage }) {
  const { chat } = useController(PetManagerImChatController);
  const { isMine, sending, failed, isLost } = message;
  return (
    <article className={css.message} data-mine={isMine} aria-label={isMine ? '我' : chat.peer.name}>
      <ImFace url={isMine ? (TokenService.to.userInfo?.avatar ?? '') : chat.peer.avatar} />
      <div className={css.say}>
        <time className="num">{shownTime(message.time)}</time>
        <Body message={message} />
        {sending && <span className={css.state}>发送中...</span>}
        {failed && (
          <div className={css.ways}>
            <button
              type="button"
              className={`reach ${css.state}`}
              onClick={() => (isLost ? chat.discard : chat.resend)(message)}
            >
              {isLost ? '没有发出，原文件已不在手机上，点击移除' : '发送失败，点击重发'}
            </button>
            {!isLost && (
              <button type="button" className={`reach ${css.state}`} onClick={() => chat.giveUp(message)}>
                删除
              </button>
            )}
          </div>
        )}
      </div>
    </article>
  );
});

const Body = observer(function Body({ message }: { message: PetImMessage }) {
  const { voice, enlarge } = useController(PetManagerImChatController);
  const { type, content, localPath } = message;
  if (type === 'image') return <ImPicture url={localPath} onTap={() => enlarge(message)} />;
  if (type === 'file')
    return (
      <button type="button" className={`press ${css.speech} ${css.file}`} onClick={() => openFile(localPath)}>
        <Icon svg={document} />
        <span>{fileName(content) || '[文件]'}</span>
      </button>
    );
  if (type === 'voice') {
    const seconds = message.durationSec || 1;
    return (
      <button
        type="button"
        className={`press num ${css.speech} ${css.voice}`}
        style={{ '--s': seconds } as CSSProperties}
        aria-label={`语音${seconds}秒`}
        aria-pressed={voice.playing === message}
        onClick={() => voice.toggle(message)}
      >
        <Icon svg={mic} />
        {seconds}&quot;
      </button>
    );
  }
  // A later version may have kinds of messages that have no text.
  return <p className={css.speech}>{content || '[无法显示的消息]'}</p>;
});

/**
 * A file's name, always with its ending: apps that rob their owner are sent as "…账单.apk". Long names lose their middle
 * instead, and marks that turn the writing are left out: with one, "fdp.apk" would read "kpa.pdf".
 */
function fileName(name: string): string {
  const characters = [...name.replace(/[\u202a-\u202e\u2066-\u2069]/g, '')];
  if (characters.length > 26) characters.splice(16, characters.length - 25, '…');
  return characters.join('');
}

/** Opens web addresses only: the sender may have written any other, such as one that starts another app. */
async function openFile(address: string) {
  if (!isWebAddress(address) || !(await openOutside(address))) toast('文件暂时无法打开');
}
