import { agoText } from '@/app/core/utils/days';
import { readDate } from '@/app/core/utils/readers';
import { NetImage } from '@/app/core/widgets/net_image';
import type { AroundHelpMessageModel } from '@/app/data/models/around_help';
import css from './message_item.module.css';

/** Somebody's words under a request, and the first answer to them. */
export const MessageItem = ({ message }: { message: AroundHelpMessageModel }) => {
  const { name, avatar, content, createTime: time, children: replies } = message;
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
