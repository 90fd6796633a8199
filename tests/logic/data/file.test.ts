import { expect, test, vi } from 'vitest';
import { publishMultiFile, uploadSingleFile, uploadSingleVideo } from '@/app/data/providers/file';
import { type HttpRequest, setHttpTransport } from '@/platform/http_transport';
import { sendWithFetch, server, withServer, xiaoman } from '../stand_in.ts';

withServer({ as: xiaoman });

const picture = (name: string, text = name) => new File([text], name, { type: 'image/jpeg' });

test('uploaded files can be fetched from the returned address', async () => {
  const { url, name } = await uploadSingleFile(picture('门口.jpg', 'the door'));
  expect(name).toBe('门口.jpg');
  const reply = await fetch(url);
  expect(reply.headers.get('content-type')).toBe('image/jpeg');
  expect(await reply.text()).toBe('the door');

  const files = await publishMultiFile([picture('b.jpg'), picture('a.jpg')]);
  expect(files.map((file) => file.name)).toEqual(['b.jpg', 'a.jpg']);
  expect(await publishMultiFile([])).toEqual([]);
});

test('uploading a video reports its progress and may take five minutes', async () => {
  const progress: number[] = [];
  let sent: HttpRequest | undefined;
  setHttpTransport((request) => {
    sent = request;
    return sendWithFetch(request);
  });
  const { name } = await uploadSingleVideo(picture('a.mp4'), (done, total) => progress.push(done / total));
  expect(name).toBe('a.mp4');
  expect(progress).toEqual([1]);
  expect(sent).toMatchObject({ sendTimeout: 300_000, receiveTimeout: 120_000 });
});

test('an upload that breaks off while the resident is away is sent again on their return', async () => {
  const page = Object.assign(new EventTarget(), { hidden: false });
  vi.stubGlobal('document', page);
  const show = (isShown: boolean) => {
    page.hidden = !isShown;
    page.dispatchEvent(new Event('visibilitychange'));
  };
  const leave = async () => {
    show(false);
    throw new Error('no network');
  };
  const sending = vi.fn(sendWithFetch).mockImplementationOnce(leave).mockImplementationOnce(leave);
  setHttpTransport(sending);
  const upload = uploadSingleFile(picture('a.jpg'));
  for (const times of [1, 2]) {
    await new Promise(setImmediate);
    expect(sending).toHaveBeenCalledTimes(times);
    show(true);
  }
  expect((await upload).name).toBe('a.jpg');
});

test('a reply without a file rejects with a message for the resident', async () => {
  server.control.next('file/upload', { envelope: { code: 200, data: 'ok' } });
  await expect(uploadSingleFile(picture('a.jpg'))).rejects.toThrow('温馨提示:');
  server.control.next('file/uploadFiles', { envelope: { code: 200, data: null } });
  expect(await publishMultiFile([picture('a.jpg')])).toEqual([]);
});
