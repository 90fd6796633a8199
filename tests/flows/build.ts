import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';

/** The flows drive what ships: the production build, made once for all of them. The server finds it by APP_FOLDER. */
export default async function buildApp() {
  const outDir = await mkdtemp(join(tmpdir(), 'chengyufang-'));
  process.env.APP_FOLDER = outDir;
  await build({ mode: 'standin', logLevel: 'warn', build: { outDir, emptyOutDir: true } });
  return () => rm(outDir, { recursive: true });
}
