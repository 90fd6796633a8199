import { type ComponentType, type ReactNode, useEffect, useState } from 'react';
import { focusQuietly } from '@/app/core/navigation/use_focus';
import css from './tabs.module.css';
import { useCentred } from './use_centred';

interface Props {
  words: readonly string[];
  /** The index of the selected word. */
  chosen: number;
  onChoose: (tab: number) => void;
  /**
   * "segments": a few short words in a grey strip, for another view of the same thing. "halves": two of them as the
   * upper edge of a white card, where the chosen one is part of the card.
   */
  look?: 'words' | 'segments' | 'halves';
  /** The number on each tab; 0 shows none. */
  badges?: readonly number[];
  /** The page of each tab. It is mounted when it is first opened, and then keeps its state and scroll position. */
  children?: (tab: number) => ReactNode;
  /** `SwipedPages` lets a swipe turn the pages, too. `KeptPages` by default. */
  pages?: ComponentType<PagesProps>;
}

/** A row of tabs and, with `children`, the page of the selected one below it. Many tabs scroll sideways. */
export function Tabs({ words, chosen, onChoose, look = 'words', badges = [], children, ...props }: Props) {
  const { pages: Pages = KeptPages } = props;
  const row = useCentred<HTMLDivElement>(chosen);
  // A button that leads to another tab disappears with its page. Screen readers go on at that tab.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when another tab is selected
  useEffect(() => {
    const tab = row.current?.querySelector<HTMLElement>('[aria-selected="true"]');
    if (tab && document.activeElement?.closest('[role="tabpanel"][inert]')) focusQuietly(tab);
  }, [chosen]);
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

/** Shows one of several pages. Each is mounted when first opened, and then keeps its state and scroll position. */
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
