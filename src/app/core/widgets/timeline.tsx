import css from './timeline.module.css';

export interface TimelineStep {
  title: string;
  time?: string;
  note?: string;
}

/** How something went, the newest first: a full dot for what holds now, rings for what is past. */
export const Timeline = ({ steps }: { steps: readonly TimelineStep[] }) => (
  <ol className={css.steps}>
    {steps.map(({ title, time, note }, i) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the same can happen twice
      <li key={i}>
        <p>
          <b>{title}</b>
          {time && <time className="num">{time}</time>}
        </p>
        {note && <small>{note}</small>}
      </li>
    ))}
  </ol>
);
