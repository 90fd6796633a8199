import { NetImage } from '../net_image';
import css from './picture_grid.module.css';
import { showPictures } from './picture_viewer';

interface Props {
  pictures: string[];
  /** What each of them shows, such as "开工". */
  labels?: string[];
}

/** Pictures of a post or report, three in a row; a tap enlarges them. */
export const PictureGrid = ({ pictures, labels = [] }: Props) =>
  pictures.length > 0 && (
    <div className={css.grid}>
      {pictures.map((url, i) => (
        <button
          // biome-ignore lint/suspicious/noArrayIndexKey: a picture may come twice
          key={i}
          type="button"
          className="press"
          aria-label={`查看${labels[i] ?? `第${i + 1}张`}图片`}
          onClick={() => showPictures(pictures, i)}
        >
          <NetImage url={url} width="100%" height="100%" />
          {labels[i] && <span>{labels[i]}</span>}
        </button>
      ))}
    </div>
  );
