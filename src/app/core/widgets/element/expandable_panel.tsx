import { type ReactNode, useState } from 'react';
import arrow from '@/assets/images/arrow_down.svg?raw';
import { Icon } from '../icon';
import css from './expandable_panel.module.css';

interface Props {
  title: string;
  /** Each new truthy value opens the panel, such as a missing answer inside. */
  openOn?: unknown;
  children: ReactNode;
}

/** A white card that opens at a tap on its title. What stands inside keeps its state while closed. */
export function ExpandablePanel({ title, openOn, children }: Props) {
  const [expanded, setExpanded] = useState(false);
  const [known, setKnown] = useState<unknown>();
  if (openOn !== known) {
    setKnown(openOn);
    if (openOn) setExpanded(true);
  }
  return (
    <section className={css.panel}>
      <button type="button" className="press" aria-expanded={expanded} onClick={() => setExpanded(!expanded)}>
        <span className="grow">{title}</span>
        <Icon svg={arrow} size="16px" />
      </button>
      <div hidden={!expanded}>{children}</div>
    </section>
  );
}
