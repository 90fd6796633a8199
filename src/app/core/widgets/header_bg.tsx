import css from './bars.module.css';

/** Teal air that fades out downwards, laid under the content of a page. */
export const HeaderBg = () => <div className={css.air} />;
