import type { ComponentType } from 'react';
import { page } from '@/app/core/navigation/entry';
import { BackBar } from '@/app/core/widgets/back_bar';
import css from './kit_view.module.css';

/** Each file in `sections` shows some components: it exports a `title` and the section itself. */
const sections = import.meta.glob<{ title: string; default: ComponentType }>('./sections/*.tsx', {
  eager: true,
});
const sources = import.meta.glob<string>('./sections/*.tsx', {
  eager: true,
  query: '?raw',
  import: 'default',
});

/** The names of the components that a section imports. */
const namesIn = (source = '') =>
  [...source.matchAll(/^import \{([^}]+)\} from '@\/app\/core\/(?:widgets|payment)\//gm)]
    .flatMap(([, names = '']) => names.split(','))
    .map((name) => name.trim())
    .filter((name) => name && !name.startsWith('type '));

/** The shared components on one page, to look at and to try. Only in builds for development and tests. */
const KitView = () => (
  <div className={css.page}>
    <BackBar title="澄屿坊组件" backgroundColor="#fff" />
    {Object.entries(sections).map(([file, { title, default: Section }]) => (
      <section key={title}>
        <h2>{title}</h2>
        <p>{namesIn(sources[file]).join(' · ')}</p>
        <Section />
      </section>
    ))}
  </div>
);

export default page(KitView);
