import { expect, test, vi } from 'vitest';
import { prepareFfmpeg, runFfmpeg } from '@/platform/ffmpeg';
import { time } from '../time.ts';

/** Like the real one, it loses memory with each failed job, and after a few of them no job works any more. */
class FFmpeg {
  static loaded = 0;
  #failed = 0;
  load = async () => FFmpeg.loaded++;
  on() {}
  off() {}
  terminate = () => FFmpeg.loaded--;
  writeFile = async () => true;
  deleteFile = async () => true;
  readFile = async () => new Uint8Array(1);
  async exec(args: string[]) {
    if (this.#failed > 3) throw 'RuntimeError: memory access out of bounds';
    if (!args.includes('damaged')) return 0;
    this.#failed++;
    return 1;
  }
}
vi.mock('@ffmpeg/ffmpeg', () => ({ FFmpeg }));

vi.stubGlobal('location', { href: 'https://localhost/' });
const convert = (name: string) =>
  runFfmpeg({ files: { [name]: new Blob(['film']) }, args: ['-i', name], output: 'made.mp4' });

test('a good film can be converted after several that FFmpeg could not read', async () => {
  for (let tries = 0; tries < 4; tries++) await expect(convert('damaged')).rejects.toThrow('ended with 1');
  expect(await convert('good')).toHaveLength(1);
});

test('FFmpeg leaves the memory if the resident leaves the app while music is being cut for a film', async () => {
  time.stop();
  vi.stubGlobal('document', { hidden: true });
  await convert('music');
  // The camera does this next.
  await prepareFfmpeg();
  await time.advance(1000);
  expect(FFmpeg.loaded).toBe(0);
});
