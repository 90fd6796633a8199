import css from './done_mark.module.css';

/** The tick above a message of success. */
export const DoneMark = () => (
  <svg className={css.mark} viewBox="0 0 24 24" aria-hidden="true">
    <path d="m6.5 12.4 3.7 3.7 7.3-7.6" />
  </svg>
);
