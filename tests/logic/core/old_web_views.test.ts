import { globSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

/** The oldest version of Android's web view that the app runs on. */
const oldest = 88;
/** Pages are whole without them, only plainer. The build writes older names of `mask-image` as well. */
const plainer =
  /^(accent-color|contain-intrinsic-height|field-sizing|mask-image|scrollbar-width|text-.+|-webkit-.+|a?tan2?)$/;

const { css } = JSON.parse(readFileSync('node_modules/@mdn/browser-compat-data/data.json', 'utf8'));
const features = [
  { names: /^ *([a-z-]+):/gm, known: css.properties },
  { names: /:([a-z-]+)/g, known: css.selectors },
  { names: /@([a-z-]+)/g, known: css['at-rules'] },
  { names: /([a-z0-9-]+)\(/g, known: Object.assign({}, ...Object.values(css.types), css.types) },
];

function isTooNew(known: typeof css, name: string) {
  const versions = [known[name]?.__compat?.support.webview_android ?? []].flat();
  const since = versions
    .filter(({ prefix }) => !prefix)
    .map((one) => String(one.version_added).replace('≤', ''));
  return versions.length > 0 && !since.some((version) => Number.parseInt(version, 10) <= oldest);
}

test('the oldest web views know all styles, except those in @supports', () => {
  const unknown = globSync('src/**/*.css').flatMap((file) => {
    const text = readFileSync(file, 'utf8').replace(/\/\*[\s\S]*?\*\/|^@supports[\s\S]*?^}/gm, '');
    const found = features.flatMap(({ names, known }) =>
      [...text.matchAll(names)].map(([, name = '']) => name).filter((name) => isTooNew(known, name)),
    );
    const units = text.match(/\d(cq|[dls]v)[a-z]+/g) ?? [];
    return [...found, ...units].filter((name) => !plainer.test(name)).map((name) => `${file}: ${name}`);
  });
  expect(unknown).toEqual([]);
});
