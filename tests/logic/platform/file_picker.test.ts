import { expect, test, vi } from 'vitest';
import { eventually } from '../eventually.ts';

test('the album returns pictures and films as files, cancelling returns nothing, and only real failures reject', async () => {
  const replies: (() => unknown)[] = [];
  const asked: unknown[] = [];
  const methods = 'chooseFromGallery takePhoto choose save getInfo getUri stat deleteFile'
    .split(' ')
    .map((name) => ({ name, rtype: 'promise' }));
  vi.stubGlobal('androidBridge', {});
  vi.stubGlobal('Capacitor', {
    isNativePlatform: () => true,
    PluginHeaders: ['Album', 'Camera', 'Device', 'Filesystem'].map((name) => ({ name, methods })),
    nativePromise: async (plugin: string, method: string, options: { path?: string }) => {
      asked.push({ method, ...options });
      if (plugin === 'Device') return { androidSDKVersion: 33 };
      return plugin === 'Filesystem' ? { uri: `file:///caches/${options.path}` } : replies.shift()?.();
    },
  });
  // Like Capacitor on iPhones, sends films without headers.
  vi.stubGlobal('fetch', async (address: string) => {
    const headers = address.endsWith('.MOV') ? undefined : { 'content-type': 'image/jpeg' };
    return new Response(new TextEncoder().encode(address), { headers });
  });
  const { filePicker, VideoTooLarge } = await import('@/platform/file_picker');
  const refuse = (code: string) => () => {
    throw Object.assign(new Error(), { code });
  };

  const webPath = 'https://localhost/_capacitor_file_/cache/%E5%8D%97%E9%97%A8.jpg?t=1';
  replies.push(() => ({ results: [{ type: 0, saved: false, webPath }] }));
  const [picture] = await filePicker.album('pictures', 3);
  expect(picture).toMatchObject({ name: '南门.jpg', type: 'image/jpeg' });
  expect(await picture?.text()).toBe(webPath);
  expect(asked.at(-1)).toMatchObject({ limit: 3, allowMultipleSelection: true, targetWidth: 2048 });

  const album = 'https://localhost/_capacitor_file_/sdcard/.transforms/synthetic/picker/0/media';
  const chosen = [100, 9, 20].map((id) => ({ type: 0, webPath: `${album}/${id}.jpg` }));
  replies.push(() => ({ results: chosen }));
  expect((await filePicker.album('pictures', 3)).map(({ name }) => name)).toEqual([
    '9.jpg',
    '20.jpg',
    '100.jpg',
  ]);

  // Android tells that pictures were chosen before it has read them.
  vi.stubGlobal('window', new EventTarget());
  const onChoice = vi.fn();
  replies.push(() => {
    window.dispatchEvent(new Event('albumChoice'));
    expect(onChoice).toHaveBeenCalledOnce();
    return { results: [] };
  });
  await filePicker.album('pictures', 3, onChoice);
  onChoice.mockClear();

  // A film that would not fit into the web view's memory is never read, and its copy is deleted.
  const film = {
    type: 1,
    saved: false,
    webPath: 'https://localhost/_capacitor_file_/data/user/0/app/cache/film.mp4',
    metadata: { size: 60_000_000 },
  };
  replies.push(() => ({ results: [film] }));
  await expect(filePicker.album('all', 9)).rejects.toBeInstanceOf(VideoTooLarge);
  const deletion = (path: string) => ({ method: 'deleteFile', path, directory: 'CACHE' });
  await eventually(() => expect(asked).toContainEqual(deletion('film.mp4')));

  replies.push(refuse('OS-PLUG-CAMR-0020'), refuse('OS-PLUG-CAMR-0006'), refuse('OS-PLUG-CAMR-0003'));
  expect(await filePicker.album('pictures', 1)).toEqual([]);
  expect(await filePicker.photo('back')).toBeUndefined();
  await expect(filePicker.photo('back')).rejects.toMatchObject({ reason: 'refused' });
  replies.push(refuse('OS-PLUG-CAMR-0007'));
  await expect(filePicker.photo('back')).rejects.toMatchObject({ reason: 'missing' });

  // An iPhone hands over copies one after the other. One that it can't load counts as unreadable.
  vi.stubGlobal('androidBridge', undefined);
  vi.stubGlobal('webkit', { messageHandlers: { bridge: {} } });
  const copy = (size: number) => () => ({ path: 'internet/7.MOV', size });
  replies.push(() => ({ ids: [] }));
  expect(await filePicker.album('all', 9, onChoice)).toEqual([]);
  expect(onChoice).not.toHaveBeenCalled();
  replies.push(() => ({ ids: ['a', 'b'] }), copy(9), refuse('offline'));
  const files = await filePicker.album('all', 9, onChoice);
  expect(files).toMatchObject([{ name: '7.MOV', type: 'video/quicktime' }, { size: 0 }]);
  expect(onChoice).toHaveBeenCalledOnce();
  await eventually(() => expect(asked).toContainEqual(deletion('internet/7.MOV')));
  replies.push(() => ({ ids: ['a', 'b'] }), copy(60_000_000));
  await expect(filePicker.album('all', 9)).rejects.toBeInstanceOf(VideoTooLarge);
});
