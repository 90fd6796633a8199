import { page } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';

/** Gives the app only these pages, all of them blank, and opens the first. The others are loaded, so they open at once. */
export async function openBlankPages(...names: [first: string, ...others: string[]]) {
  nav.stack = [];
  nav.setRoutes(Object.fromEntries(names.map((name) => [name, async () => ({ default: page(() => null) })])));
  await nav.preload();
  nav.push(names[0]);
}
