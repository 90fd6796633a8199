import { NetImage } from '../net_image';
import css from './detail.module.css';

/** Pictures below each other, as one card. */
export const ImgList = ({ images }: { images: string[] }) =>
  images.length > 0 && (
    <div className={css.pictures}>
      {images.map((url, i) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a picture may come twice
        <NetImage key={i} url={url} width="100%" height={150} fit="fitWidth" />
      ))}
    </div>
  );
