import { expect, test, vi } from 'vitest';
import { runFfmpeg } from '@/platform/ffmpeg';

/** Like the real one, it loses memory with each failed job, and after a few of them no job works any more. */
class FFmpeg {
  #failed = 0;
  load = async () => true;
  on() {}
  off() {}
  terminate() {}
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

test('a good film can be converted after several that FFmpeg could not read', async () => {
  vi.stubGlobal('location', { href: 'https://localhost/' });
  const convert = (name: string) =>
    runFfmpeg({ files: { [name]: new Blob(['film']) }, args: ['-i', name], output: 'made.mp4' });
  for (let tries = 0; tries < 4; tries++) await expect(convert('damaged')).rejects.toThrow('ended with 1');
  expect(await convert('good')).toHaveLength(1);
});
