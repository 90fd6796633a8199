import mascot from '@/assets/images/pet/ic_mascot_main.webp';
import css from './coming_soon.module.css';

/** Keeps the place of a tab whose screens are still being built. */
export const ComingSoon = ({ title, text }: { title: string; text: string }) => (
  <div className={`air ${css.page}`}>
    <div className={css.stage}>
      <img src={mascot} alt="" draggable={false} />
    </div>
    <h1>{title}</h1>
    <p>{text}</p>
  </div>
);
