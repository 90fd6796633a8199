import { agoText } from '@/app/core/utils/days';
import { readDate } from '@/app/core/utils/readers';
import { NetImage } from '@/app/core/widgets/net_image';
import type { HelpMessage } from '@/app/data/models/mutual_help';
import css from './message_item.module.css';

/** Somebody's words under a request, and the first answer to them. */
export const MessageItem = ({ message }: { message: HelpMessage }) => {
  const { name, avatar, content, time, replies } = message;
  const date = readDate(time);
  return (
    <article className={css.message}>
      <NetImage url={avatar} width={34} height={34} />
      <div>
        <header>
          <b className="cut">{name || '用户'}</b>
          <time className="num">{date ? agoText(date) : time}</time>
        </header>
        <p>{content}</p>
        {replies[0] && <blockquote>{replies[0].content}</blockquote>}
      </div>
    </article>
  );
};
