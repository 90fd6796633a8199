import css from './page_dots.module.css';

interface Props {
  count: number;
  index: number;
  onSelect?: (index: number) => void;
}

/** Which page of several is in view. `--dot-on` of a box around it changes the accent. */
export const PageDots = ({ count, index, onSelect }: Props) => (
  <div className={css.dots}>
    {Array.from({ length: count }, (_, i) => (
      <button
        // biome-ignore lint/suspicious/noArrayIndexKey: one dot for each page
        key={i}
        type="button"
        tabIndex={-1}
        aria-label={`第${i + 1}页，共${count}页`}
        aria-current={i === index}
        onClick={(event) => {
          event.stopPropagation();
          onSelect?.(i);
        }}
      />
    ))}
  </div>
);
