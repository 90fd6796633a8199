import { useBrokenPicture } from '@/app/core/widgets/use_auto_retry';
import small from '@/assets/images/pet/ic_mascot_small.webp';
import css from './im_face.module.css';

/** The round picture of a resident or group in a chat; 小屿 stands in for those without one. */
export function ImFace({ url }: { url: string }) {
  const [isBroken, onError] = useBrokenPicture(url);
  return url && !isBroken ? (
    <img className={css.face} src={url} alt="" onError={onError} />
  ) : (
    <i className={`${css.face} ${css.none}`} style={{ backgroundImage: `url(${small})` }} />
  );
}
