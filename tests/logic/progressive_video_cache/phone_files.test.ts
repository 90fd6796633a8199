/*
 * Tests the app's file store on a fake Capacitor filesystem whose delays would let a later
 * operation overtake an earlier one. The fakes are in place before the store is imported, as it is
 * loaded with them.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { expect, test, vi } from 'vitest';

test('file operations run one after the other, and appending to a deleted file rejects', async () => {
  const files = new Map<string, string>();
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true });
  vi.doMock('@capacitor/filesystem', () => ({
    Directory: {},
    Encoding: {},
    Filesystem: {
      async stat({ path }: { path: string }) {
        const data = files.get(path);
        if (data === undefined) throw new Error('There is no such file');
        return { size: data.length };
      },
      async writeFile({ path, data }: { path: string; data: string }) {
        // The first text takes 21 ms and the second 3, so without a queue the older one would land
        // last.
        await sleep(data.length);
        files.set(path, data);
      },
      async appendFile({ path, data }: { path: string; data: string }) {
        await sleep(5);
        files.set(path, (files.get(path) ?? '') + atob(data));
      },
    },
  }));
  const { fileStore } = await import('@/platform/file_store');

  await Promise.all([fileStore.write('index', 'what was there before'), fileStore.write('index', 'new')]);
  expect(files.get('index')).toBe('new');
  const more = Buffer.from('er');
  // The size is asked for while the append is pending: 3 + 2 = 5.
  expect(await Promise.all([fileStore.append('index', more), fileStore.size('index')])).toEqual([
    undefined,
    5,
  ]);

  // The fake would create the missing file, so the store itself has to refuse.
  await expect(fileStore.append('deleted', more)).rejects.toThrow();
  expect(files.has('deleted')).toBe(false);
});
