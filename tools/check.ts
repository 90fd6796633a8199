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
const failed = Object.entries(checks).filter(([name, command]) => {
  console.log(`\n— ${name}: ${command}`);
  return spawnSync(command, { shell: true, stdio: 'inherit' }).status !== 0;
});
console.log(failed.length ? `\nFailed: ${failed.map(([name]) => name).join(', ')}` : '\nAll checks passed');
process.exitCode = failed.length ? 1 : 0;
