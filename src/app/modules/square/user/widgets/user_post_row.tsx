import { NetImage } from '@/app/core/widgets/net_image';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { postTypes } from '@/app/data/models/post_types';
import css from './user_post_row.module.css';

interface Props {
  post: ImgtItemModel;
  onTap: (post: ImgtItemModel) => void;
}

/** A post on a neighbour's page: date, text and pictures. */
export const UserPostRow = ({ post, onTap }: Props) => {
  const [day, month] = dateLines(post.createdAt);
  const isVideo = post.type === postTypes.film;
  const pictures = isVideo ? [post.coverUrl] : post.imagesList;
  return (
    <button type="button" className={`press ${css.row}`} onClick={() => onTap(post)}>
      <time className="num">
        <b>{day}</b>
        {month}
      </time>
      <span className="grow">
        <span className={css.words}>{post.displayText}</span>
        <span className={css.pictures} data-film={isVideo}>
          {pictures.filter(Boolean).map((url) => (
            <span key={url}>
              <NetImage url={url} width="100%" height="100%" />
            </span>
          ))}
        </span>
      </span>
    </button>
  );
};

/** "2024-05-17" as "17" over "2024-05". A time of day is too long for the large line. */
function dateLines(date: string): [string, string] {
  const [year, month, rest] = date.split('-');
  if (rest === undefined) return ['', date];
  const [day = '', time = ''] = rest.split(/[ T]/);
  return [day, `${time} ${year}-${month}`];
}
