import { openAsBlob } from 'node:fs';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { expect, test } from 'vitest';
import { fitPictures } from '@/app/core/utils/fit_pictures';

test('a picture that can no longer be read is left out, and what was chosen with it is kept', async () => {
  const folder = await mkdtemp(`${tmpdir()}/pictures-`);
  await writeFile(`${folder}/1.jpg`, 'picture');
  const gone = new File([await openAsBlob(`${folder}/1.jpg`)], '1.jpg', { type: 'image/jpeg' });
  await rm(folder, { recursive: true });
  const film = new File(['film'], '2.mp4', { type: 'video/mp4' });
  expect(await fitPictures([gone, film])).toEqual([film]);
});
