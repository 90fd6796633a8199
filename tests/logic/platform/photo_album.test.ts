import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';

const storage = mkdtempSync(join(tmpdir(), 'phone-'));
/** Android deletes this folder with the app. */
const own = `${storage}/Android/media/app`;
afterAll(() => rmSync(storage, { recursive: true }));

vi.mock('@capacitor-community/media', () => ({
  Media: {
    getAlbumsPath: async () => ({ path: own }),
    createAlbum: async ({ name = '' }) => mkdirSync(`${own}/${name}`),
    savePhoto: async ({ albumIdentifier = '', fileName = '' }) =>
      writeFileSync(`${albumIdentifier}/${fileName}`, ''),
  },
}));

test('Android keeps saved pictures when the app is removed, and older phones save them as well', async () => {
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true, getPlatform: () => 'android' });
  const { photoAlbum } = await import('@/platform/photo_album');
  const save = (name: string) => photoAlbum.save(new Uint8Array(1), name);

  // An older phone, on which apps may only write into their own folder.
  mkdirSync(own, { recursive: true });
  expect(await save('cat.jpg')).toBe(true);
  expect(readdirSync(`${own}/澄屿坊`)).toEqual(['cat']);

  mkdirSync(`${storage}/Pictures`);
  for (const name of ['dog.jpg', 'owl.jpg']) expect(await save(name)).toBe(true);
  expect(readdirSync(`${storage}/Pictures/澄屿坊`)).toEqual(['dog', 'owl']);
});
