import { globSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

// After "button + button", browsers style every button of a list anew whenever a row comes or goes: lists stutter.
test('what stands before + or ~ in a selector has a class or an attribute', () => {
  const bare = /(?:^|[\s>,])(?:[a-z][a-z0-9]*|\*)?(?::[a-z-]+)*\s[+~]\s/;
  const slow = globSync('src/**/*.css').flatMap((file) =>
    readFileSync(file, 'utf8')
      .split('\n')
      .filter((line) => /[{,]$/.test(line) && bare.test(line.replace(/:global|\([^.)]*\)/g, '')))
      .map((line) => `${file}: ${line}`),
  );
  expect(slow).toEqual([]);
});
