import { useLayoutEffect, useRef, useState } from 'react';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import css from './film.module.css';

interface Props {
  post: ImgtItemModel;
  /** Shows the whole text, and more by the same neighbour. */
  onExpand: () => void;
}

/** Under a film: who posted it and when, and what they say about it. */
export const VideoBottomOp = ({ post, onExpand }: Props) => {
  const text = useRef<HTMLDivElement>(null);
  const [isCut, setCut] = useState(false);
  useLayoutEffect(() => {
    const { scrollHeight = 0, clientHeight = 0 } = text.current ?? {};
    setCut(scrollHeight > clientHeight + 1);
  }, []);
  return (
    <section className={css.text}>
      <p>
        <b className="cut">{`@${post.publisherUser?.nickName ?? ''}`}</b>
        <time>{post.time}</time>
      </p>
      <div ref={text} className={css.story}>
        <p>
          {isCut && (
            <button type="button" onClick={onExpand}>
              {'...  展开'}
            </button>
          )}
          {post.descriptionText.trim()}
        </p>
      </div>
    </section>
  );
};
