import css from './bars.module.css';

/** A teal gradient behind the top of a page. It fades out downwards. */
export const HeaderBg = () => <div className={css.air} />;
