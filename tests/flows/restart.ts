import { expect } from 'vitest';
import type { openApp } from './app.ts';

type App = Awaited<ReturnType<typeof openApp>>;

/** The phone ends the app while the server is still busy with what it was asked, and does it all the same. */
export async function endDuring({ page, standIn, screen }: App, path: string, act: () => Promise<unknown>) {
  const { control } = standIn;
  let goOn = () => {};
  const after = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  control.next(path, { after });
  await act();
  await expect.poll(() => control.to(path).length).toBe(1);
  await page.reload();
  await screen('/main/tab').waitFor();
  goOn();
}
