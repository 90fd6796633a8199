import { nav } from '@/app/core/navigation/navigator';
import css from './buttons.module.css';

/** The round button that leads to everything a resident can publish. */
export const ReleaseWidget = () => (
  <button type="button" className={`press ${css.release}`} onClick={() => nav.push('/release/home')}>
    发布
  </button>
);
