import { expect } from 'vitest';
import type { openApp } from './app.ts';

type App = Awaited<ReturnType<typeof openApp>>;

/** Restarts the app before the server has handled the request that `act` sends to `path`. It is handled afterwards. */
export async function restartDuring(
  { page, standIn, screen }: App,
  path: string,
  act: () => Promise<unknown>,
) {
  const { control } = standIn;
  const goOn = control.hold(path);
  await act();
  await expect.poll(() => control.requestsTo(path).length).toBe(1);
  await page.reload();
  await screen('/main/tab').waitFor();
  goOn();
}
