import { useState } from 'react';
import bin from '@/assets/images/watch_history_delete.svg?raw';
import { Icon } from '../icon';
import css from './search.module.css';

interface Props {
  title: string;
  /** The latest first. */
  words: string[];
  onTap: (word: string) => void;
  onForget?: () => void;
  /** Instead of `onForget`: "清除记录" then lets the resident remove words one by one. */
  onRemove?: (word: string) => void;
}

/** What the resident has searched before. */
export function SearchedWords({ title, words, onTap, onForget, onRemove }: Props) {
  const [isRemoving, setRemoving] = useState(false);
  const clear = onForget ?? (onRemove && (() => setRemoving(!isRemoving)));
  return (
    <section className={css.history}>
      <header>
        <h2>{title}</h2>
        {clear && words.length > 0 && (
          <button type="button" className="reach" onClick={clear}>
            <Icon svg={bin} size={18} color="currentColor" />
            {isRemoving ? '完成' : '清除记录'}
          </button>
        )}
      </header>
      {words.length === 0 && <p>暂无搜索记录</p>}
      <div>
        {words.map((word) => (
          <button
            key={word}
            type="button"
            className="press"
            aria-label={isRemoving ? `删除${word}` : word}
            onClick={() => (isRemoving ? onRemove?.(word) : onTap(word))}
          >
            <span className="cut">{word}</span>
            {isRemoving && '×'}
          </button>
        ))}
      </div>
    </section>
  );
}
