import css from './detail.module.css';

/** The platform's rules for buyers. */
export const PlatformRules = ({ title, content }: { title: string; content: string }) => (
  <section className={css.rules}>
    <h3>{title}</h3>
    <p>{content}</p>
  </section>
);
