import css from './timeline.module.css';

export interface TimelineStep {
  title: string;
  time?: string;
  note?: string;
}

/** The steps of a process, newest first. The current one has a filled dot, earlier ones have a ring. */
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
