import css from './detail.module.css';

interface Props {
  attrs: { label?: string; value?: string }[];
  columnCount: number;
}

/** What a listing says about itself: small labels with their values. */
export const AttrBlock = ({ attrs, columnCount }: Props) => (
  <dl className={css.attrs} style={{ gridTemplateColumns: `repeat(${columnCount}, auto minmax(0, 1fr))` }}>
    {attrs.map(({ label, value }, i) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: labels may repeat
      <div key={i}>
        <dt>{label}</dt>
        <dd>{value}</dd>
      </div>
    ))}
  </dl>
);
