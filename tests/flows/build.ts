import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';

/** Makes the production build once for all flows. The stand-in server finds it in APP_FOLDER. */
export default async function buildApp() {
  const outDir = await mkdtemp(join(tmpdir(), 'chengyufang-'));
  process.env.APP_FOLDER = outDir;
  const { NODE_ENV } = process.env;
  // Vitest sets "test", with which the build would contain React's development version.
  process.env.NODE_ENV = 'production';
  await build({ mode: 'standin', logLevel: 'warn', build: { outDir, emptyOutDir: true } });
  process.env.NODE_ENV = NODE_ENV;
  return () => rm(outDir, { recursive: true });
}
