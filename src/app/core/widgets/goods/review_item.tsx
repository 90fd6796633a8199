import type { ReactNode } from 'react';
import { NetImage } from '../net_image';
import { showPictures } from '../picture/picture_viewer';
import { Stars } from '../stars';
import { Face } from '../user/face';
import css from './review_item.module.css';

interface Props {
  name: string;
  avatar: string;
  stars: number;
  /** Only the date is shown. */
  time: string;
  text: string;
  pictures: string[];
  labels?: string[];
  /** What the shop answers. */
  reply?: string;
  /** What was bought. */
  note?: ReactNode;
}

/** A buyer's review. */
export const ReviewItem = (props: Props) => {
  const { name, avatar, stars, time, text, pictures, labels = [], reply, note } = props;
  return (
    <article className={css.review}>
      <header>
        <Face url={avatar} size={32} />
        <b className="grow cut">{name}</b>
        <Stars value={stars} size={13} />
        <time className="num">{time.slice(0, 10)}</time>
      </header>
      {labels.length > 0 && (
        <p className={css.labels}>
          {labels.map((label) => (
            <span key={label}>{label}</span>
          ))}
        </p>
      )}
      {text && <p>{text}</p>}
      {pictures.length > 0 && (
        <div>
          {pictures.slice(0, 3).map((picture, i) => (
            <button
              key={picture}
              type="button"
              aria-label={`查看第${i + 1}张图片`}
              onClick={() => showPictures(pictures, i)}
            >
              <NetImage url={picture} width={70} height={70} />
            </button>
          ))}
        </div>
      )}
      {note && <footer className="num">{note}</footer>}
      {reply && (
        <blockquote>
          <b>商家回复</b>
          {reply}
        </blockquote>
      )}
    </article>
  );
};

interface FilterProps {
  kinds: readonly { value: number; label: string; count: number }[];
  chosen: number;
  onChoose: (value: number) => void;
}

/** How many reviews there are of each kind; a tap shows those. */
export const ReviewFilter = ({ kinds, chosen, onChoose }: FilterProps) => (
  <div className={css.filter} role="radiogroup" aria-label="评价">
    {kinds.map(({ value, label, count }) => (
      // biome-ignore lint/a11y/useSemanticElements: figure and word are tapped together
      <button
        key={value}
        type="button"
        role="radio"
        aria-checked={value === chosen}
        onClick={() => onChoose(value)}
      >
        <b className="num">{count}</b>
        {label}
      </button>
    ))}
  </div>
);
