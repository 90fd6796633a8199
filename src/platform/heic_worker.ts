import { heicTo } from 'heic-to/csp';

addEventListener('message', async ({ data }: MessageEvent<Blob>) => {
  const picture = await heicTo({ blob: data, type: 'bitmap' }).catch(() => undefined);
  postMessage(picture, { transfer: picture ? [picture] : [] });
});
