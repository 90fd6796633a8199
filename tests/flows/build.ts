import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';

/** The flows drive what ships: the production build, made once for all of them. The server finds it by APP_FOLDER. */
export default async function buildApp() {
  const outDir = await mkdtemp(join(tmpdir(), 'chengyufang-'));
  process.env.APP_FOLDER = outDir;
  const { NODE_ENV } = process.env;
  // Vitest's own "test" would build React for developers.
  process.env.NODE_ENV = 'production';
  await build({ mode: 'standin', logLevel: 'warn', build: { outDir, emptyOutDir: true } });
  process.env.NODE_ENV = NODE_ENV;
  return () => rm(outDir, { recursive: true });
}
