import { readFileSync } from 'node:fs';
import {
  ALL_FORMATS,
  BlobSource,
  BufferTarget,
  Conversion,
  Input,
  Mp4OutputFormat,
  Output,
} from 'mediabunny';
import { expect, test } from 'vitest';
import { toPlayableFilm } from '@/platform/film_format';

const film = (data: Uint8Array | ArrayBuffer) =>
  new File([data as BlobPart], 'film.mp4', { type: 'video/mp4' });
const plain = film(readFileSync('server/assets/videos/tea-time.mp4'));
const open = (source: File) => new Input({ formats: ALL_FORMATS, source: new BlobSource(source) });

/** A film with the location in its metadata, as phones record it. */
async function filmedAt(place: string): Promise<File> {
  const target = new BufferTarget();
  const output = new Output({ format: new Mp4OutputFormat(), target });
  const tags = { raw: { '©xyz': place } };
  await (await Conversion.init({ input: open(plain), output, tags })).execute();
  return film(target.buffer as ArrayBuffer);
}

test('the location is removed from a film, and a film without one is returned unchanged', async () => {
  const place = '+37.5133+122.1204/';
  const own = await filmedAt(place);
  expect(await own.text()).toContain(place);
  const sent = (await toPlayableFilm(own)) as File;
  expect(await sent.text()).not.toContain(place);
  expect(await open(sent).computeDuration()).toBeCloseTo(await open(own).computeDuration(), 1);
  expect(await toPlayableFilm(plain)).toBe(plain);
});

test("a film with an unknown codec isn't taken for one that all phones play", async () => {
  const bytes = Buffer.from(await plain.arrayBuffer());
  bytes.write('s263', bytes.indexOf('avc1', bytes.indexOf('stsd')));
  expect(await toPlayableFilm(film(bytes))).toBeUndefined();
});
