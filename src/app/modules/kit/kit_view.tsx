import type { ComponentType } from 'react';
import { page } from '@/app/core/navigation/entry';
import { BackBar } from '@/app/core/widgets/back_bar';
import css from './kit_view.module.css';

/** Each file in `sections` shows some components: it exports a `title` and the section itself. */
const sections = Object.values(
  import.meta.glob<{ title: string; default: ComponentType }>('./sections/*.tsx', { eager: true }),
);

/** Every shared component on one page, to look at and to try. Only in builds for development and tests. */
const KitView = () => (
  <div className={css.page}>
    <BackBar title="澄屿坊组件" backgroundColor="#fff" />
    {sections.map(({ title, default: Section }) => (
      <section key={title}>
        <h2>{title}</h2>
        <Section />
      </section>
    ))}
  </div>
);

export default page(KitView);
