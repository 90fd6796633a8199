import { expect, test, vi } from 'vitest';
import { eventually } from '../eventually.ts';

test('the album returns pictures and films as files, cancelling returns nothing, and only real failures reject', async () => {
  const replies: (() => unknown)[] = [];
  const asked: unknown[] = [];
  const methods = ['chooseFromGallery', 'takePhoto', 'getInfo', 'stat', 'rmdir'].map((name) => ({
    name,
    rtype: 'promise',
  }));
  vi.stubGlobal('androidBridge', {});
  vi.stubGlobal('Capacitor', {
    isNativePlatform: () => true,
    PluginHeaders: ['Camera', 'Device', 'Filesystem'].map((name) => ({ name, methods })),
    nativePromise: async (plugin: string, _method: string, options: unknown) => {
      asked.push(options);
      return plugin === 'Camera' ? replies.shift()?.() : { type: 'directory' };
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

  const fromIphone = { type: 1, saved: false, webPath: 'capacitor://localhost/_capacitor_file_/IMG_7.MOV' };
  replies.push(() => ({ results: [fromIphone] }));
  vi.stubGlobal('androidBridge', undefined);
  vi.stubGlobal('webkit', { messageHandlers: { bridge: {} } });
  expect(await filePicker.album('all', 9)).toMatchObject([{ name: 'IMG_7.MOV', type: 'video/quicktime' }]);
  const copies = { path: 'ion_ios_camera_videos', directory: 'DOCUMENTS', recursive: true };
  await eventually(() => expect(asked).toContainEqual(copies));

  // A film that would not fit into the web view's memory is never read, and its copy is deleted.
  const film = {
    type: 1,
    saved: false,
    webPath: 'https://localhost/_capacitor_file_/data/user/0/app/cache/film.mp4',
    metadata: { size: 60_000_000 },
  };
  replies.push(() => ({ results: [film] }));
  await expect(filePicker.album('all', 9)).rejects.toBeInstanceOf(VideoTooLarge);
  const copy = { path: 'film.mp4', directory: 'CACHE', recursive: true };
  await eventually(() => expect(asked).toContainEqual(copy));

  replies.push(refuse('OS-PLUG-CAMR-0020'), refuse('OS-PLUG-CAMR-0006'), refuse('OS-PLUG-CAMR-0003'));
  expect(await filePicker.album('pictures', 1)).toEqual([]);
  expect(await filePicker.photo('back')).toBeUndefined();
  await expect(filePicker.photo('back')).rejects.toMatchObject({ reason: 'refused' });
  replies.push(refuse('OS-PLUG-CAMR-0007'));
  await expect(filePicker.photo('back')).rejects.toMatchObject({ reason: 'missing' });
});
