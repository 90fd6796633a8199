import { globSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

// With "button + button", browsers recalculate all buttons of a list whenever a row is added or removed: lists stutter.
test('selectors have a class or an attribute before + or ~', () => {
  const bare = /(?:^|[\s>,])(?:[a-z][a-z0-9]*|\*)?(?::[a-z-]+)*\s[+~]\s/;
  const slow = globSync('src/**/*.css').flatMap((file) =>
    readFileSync(file, 'utf8')
      .split('\n')
      .filter((line) => /[{,]$/.test(line) && bare.test(line.replace(/:global|\([^.)]*\)/g, '')))
      .map((line) => `${file}: ${line}`),
  );
  expect(slow).toEqual([]);
});
