import { type PropsWithChildren, useRef, useState } from 'react';
import trash from '@/assets/images/watch_history_delete.svg?raw';
import { Icon } from './icon';
import css from './swipe_row.module.css';

interface Props {
  onTap: () => void;
  onDelete: () => Promise<unknown>;
}

/** A row of a list. Swiping it to the left reveals 删除. */
export function SwipeRow({ onTap, onDelete, children }: PropsWithChildren<Props>) {
  const row = useRef<HTMLDivElement>(null);
  const [isDeleting, setDeleting] = useState(false);
  const tap = () => {
    if ((row.current?.scrollLeft ?? 0) < 8) onTap();
    else row.current?.scrollTo({ left: 0, behavior: 'smooth' });
  };
  const remove = async () => {
    setDeleting(true);
    await onDelete();
    setDeleting(false);
  };
  return (
    <div ref={row} className={css.row}>
      <button type="button" className={`press ${css.content}`} data-deliberate onClick={tap}>
        {children}
      </button>
      <button type="button" className={css.remove} disabled={isDeleting} onClick={remove}>
        {isDeleting ? <i className="spin" /> : <Icon svg={trash} color="#fff" />}
        删除
      </button>
    </div>
  );
}
