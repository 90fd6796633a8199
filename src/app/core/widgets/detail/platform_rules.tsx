import css from './detail.module.css';

/** What the platform asks buyers to mind. */
export const PlatformRules = ({ title, content }: { title: string; content: string }) => (
  <section className={css.rules}>
    <h3>{title}</h3>
    <p>{content}</p>
  </section>
);
