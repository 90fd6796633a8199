import { type ComponentType, type ReactNode, useState } from 'react';
import css from './tabs.module.css';
import { useCentred } from './use_centred';

interface Props {
  words: readonly string[];
  /** Its place among the words. */
  chosen: number;
  onChoose: (tab: number) => void;
  /**
   * "segments": a few short words in a grey strip, for another view of the same thing. "halves": two of them as the
   * upper edge of a white card, where the chosen one is part of the card.
   */
  look?: 'words' | 'segments' | 'halves';
  /** How much waits under each word; 0 says nothing. */
  badges?: readonly number[];
  /** What each word stands for. It is made when it is first opened, and keeps its state and place from then on. */
  children?: (tab: number) => ReactNode;
  /** `SwipedPages` where a swipe turns them, too. */
  pages?: ComponentType<PagesProps>;
}

/** Words of which one is chosen, and below them the page of each, where there are any. Many words scroll sideways. */
export function Tabs({ words, chosen, onChoose, look = 'words', badges = [], children, ...props }: Props) {
  const { pages: Pages = KeptPages } = props;
  const row = useCentred<HTMLDivElement>(chosen);
  return (
    <>
      <div
        ref={row}
        className={`${css[look]} ${look === 'words' && children ? css.strip : ''}`}
        role="tablist"
      >
        {words.map((word, tab) => (
          <button
            key={word}
            type="button"
            role="tab"
            aria-selected={tab === chosen}
            onClick={() => onChoose(tab)}
          >
            {word}
            <Badge count={badges[tab]} />
          </button>
        ))}
      </div>
      {children && <Pages words={words} chosen={chosen} onChoose={onChoose} page={children} />}
    </>
  );
}

export interface PagesProps extends Pick<Props, 'words' | 'chosen' | 'onChoose'> {
  page: (tab: number) => ReactNode;
}

/** One of several pages in view. Each is made when it is first opened, and keeps its state and place from then on. */
export function KeptPages({ words, chosen, page }: Omit<PagesProps, 'onChoose'>) {
  const [opened, setOpened] = useState([chosen]);
  if (!opened.includes(chosen)) setOpened([...opened, chosen]);
  return (
    <div className={css.pages}>
      {opened.map((tab) => (
        <div key={words[tab]} role="tabpanel" aria-label={words[tab]} inert={tab !== chosen}>
          {page(tab)}
        </div>
      ))}
    </div>
  );
}

/** A small red number at the upper right of what it stands in. */
export const Badge = ({ count = 0 }: { count?: number }) =>
  count > 0 && <i className={`badge num ${css.badge}`}>{Math.min(count, 99)}</i>;
