import bin from '@/assets/images/watch_history_delete.svg?raw';
import { Icon } from '../icon';
import css from './search.module.css';

interface Props {
  title: string;
  /** The latest first. */
  words: string[];
  onTap: (word: string) => void;
  onForget?: () => void;
}

/** What the resident has searched before. */
export const SearchedWords = ({ title, words, onTap, onForget }: Props) => (
  <section className={css.history}>
    <header>
      <h2>{title}</h2>
      {onForget && words.length > 0 && (
        <button type="button" className="reach" onClick={onForget}>
          <Icon svg={bin} size={18} color="currentColor" />
          清除记录
        </button>
      )}
    </header>
    {words.length === 0 && <p>暂无搜索记录</p>}
    <div>
      {words.map((word) => (
        <button key={word} type="button" className="press cut" onClick={() => onTap(word)}>
          {word}
        </button>
      ))}
    </div>
  </section>
);
