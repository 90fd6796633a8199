import { type ReactNode, useState } from 'react';
import css from './tabs.module.css';
import { useCentred } from './use_centred';

interface Props {
  words: readonly string[];
  /** Its place among the words. */
  chosen: number;
  onChoose: (tab: number) => void;
  /** "segments": a few short words in a grey strip, for another view of the same thing. */
  look?: 'words' | 'segments';
  /** What each word stands for. It is made when it is first opened, and keeps its state and place from then on. */
  children?: (tab: number) => ReactNode;
}

/** Words of which one is chosen, and below them the page of each, where there are any. Many words scroll sideways. */
export function Tabs({ words, chosen, onChoose, look = 'words', children }: Props) {
  const row = useCentred<HTMLDivElement>(chosen);
  const [opened, setOpened] = useState([chosen]);
  if (!opened.includes(chosen)) setOpened([...opened, chosen]);
  return (
    <>
      <div ref={row} className={css[look]} role="tablist">
        {words.map((word, tab) => (
          <button
            key={word}
            type="button"
            role="tab"
            aria-selected={tab === chosen}
            onClick={() => onChoose(tab)}
          >
            {word}
          </button>
        ))}
      </div>
      {children && (
        <div className={css.pages}>
          {opened.map((tab) => (
            <div key={words[tab]} role="tabpanel" aria-label={words[tab]} inert={tab !== chosen}>
              {children(tab)}
            </div>
          ))}
        </div>
      )}
    </>
  );
}
