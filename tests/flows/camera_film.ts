import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll } from 'vitest';
import { QrMatrix } from '../../src/app/core/widgets/qr_matrix.ts';

/** A film of one picture, as Chromium takes it for a camera: brightness first, then two planes without colour. */
function filmOf(text: string): Buffer {
  const [width, height, square] = [640, 480, 12];
  const { size, modules } = QrMatrix.encode(text) as QrMatrix;
  const [left, top] = [(width - size * square) / 2, (height - size * square) / 2];
  const picture = Buffer.alloc(width * height * 1.5, 128);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const isDark = modules[Math.floor((y - top) / square)]?.[Math.floor((x - left) / square)];
      picture[y * width + x] = isDark ? 16 : 235;
    }
  }
  const frame = Buffer.concat([Buffer.from('FRAME\n'), picture]);
  return Buffer.concat([
    Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\n`),
    frame,
    frame,
  ]);
}

/** Chromium's arguments for a camera before which somebody holds a QR code. */
export function cameraThatSees(code: string): string[] {
  const folder = mkdtempSync(join(tmpdir(), 'camera-'));
  const film = join(folder, 'code.y4m');
  writeFileSync(film, filmOf(code));
  afterAll(() => rmSync(folder, { recursive: true }));
  return [
    // Without windows, nobody could allow it.
    '--use-fake-ui-for-media-stream',
    '--use-fake-device-for-media-stream',
    `--use-file-for-fake-video-capture=${film}`,
  ];
}
