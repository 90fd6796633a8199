import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll } from 'vitest';
import { QrMatrix } from '../../src/app/core/widgets/qr_matrix.ts';

const [width, height] = [640, 480];
type Brightness = (x: number, y: number) => number;

/** A film of one grey picture, in the format of Chromium's fake camera: brightness, then two planes without colour. */
function filmOf(brightness: Brightness): Buffer {
  const picture = Buffer.alloc(width * height * 1.5, 128);
  for (let y = 0; y < height; y++) for (let x = 0; x < width; x++) picture[y * width + x] = brightness(x, y);
  const frame = Buffer.concat([Buffer.from('FRAME\n'), picture]);
  return Buffer.concat([
    Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\n`),
    frame,
    frame,
  ]);
}

function codeOf(text: string): Brightness {
  const square = 12;
  const { size, modules } = QrMatrix.encode(text) as QrMatrix;
  const [left, top] = [(width - size * square) / 2, (height - size * square) / 2];
  return (x, y) => (modules[Math.floor((y - top) / square)]?.[Math.floor((x - left) / square)] ? 16 : 235);
}

/** Chromium's arguments for a fake camera, which sees a QR code with that text, or the picture of that function. */
export function cameraThatSees(seen: string | Brightness): string[] {
  const folder = mkdtempSync(join(tmpdir(), 'camera-'));
  const film = join(folder, 'code.y4m');
  writeFileSync(film, filmOf(typeof seen === 'string' ? codeOf(seen) : seen));
  afterAll(() => rmSync(folder, { recursive: true }));
  return [
    // Allows the camera without asking: a headless browser can't show the question.
    '--use-fake-ui-for-media-stream',
    '--use-fake-device-for-media-stream',
    `--use-file-for-fake-video-capture=${film}`,
  ];
}
