// `npm test`: runs all checks, one after another.
import { spawnSync } from 'node:child_process';
import { chromiumPath } from './chromium.ts';

const checks = {
  types: 'tsc --noEmit',
  'nothing too new for older phones': 'tsc -p tsconfig.phones.json',
  'lint and format': 'biome check --error-on-warnings',
  "the phone plugins' Java": 'node tools/check_java.ts',
  tests: 'vitest run',
};

process.env.CHROMIUM = chromiumPath();
const leftOut: string[] = [];
const failed = Object.entries(checks).filter(([name, command]) => {
  console.log(`\n— ${name}: ${command}`);
  const { status } = spawnSync(command, { shell: true, stdio: 'inherit' });
  // The usual exit code of a check that can't run here.
  if (status === 77) leftOut.push(name);
  return status !== 0 && status !== 77;
});
console.log(failed.length ? `\nFailed: ${failed.map(([name]) => name).join(', ')}` : '\nAll checks passed');
if (leftOut.length) console.log(`Left out: ${leftOut.join(', ')}`);
process.exitCode = failed.length ? 1 : 0;
