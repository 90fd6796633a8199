import { execSync, spawnSync } from 'node:child_process';

const find = () =>
  spawnSync('sh', ['-c', 'command -v chromium || command -v google-chrome']).stdout.toString().trim();

/** Where Chromium is: what CHROMIUM names, else the one on the PATH, else Debian's, installed now. */
export function chromiumPath(): string {
  const path = process.env.CHROMIUM || find();
  if (path) return path;
  console.log('Chromium is missing; installing the one from Debian');
  execSync('apt-get update -q && apt-get install -qy --no-install-recommends chromium', { stdio: 'inherit' });
  return find();
}
