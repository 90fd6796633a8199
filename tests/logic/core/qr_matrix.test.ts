import jsQR from 'jsqr';
import { expect, test } from 'vitest';
import { QrMatrix } from '@/app/core/widgets/qr_matrix';

/** Draws the code with four pixels per module and a light border, and reads it. */
function scan({ modules, size }: QrMatrix) {
  const side = (size + 8) * 4;
  const pixels = new Uint8ClampedArray(side * side * 4).fill(255);
  for (let y = 0; y < side; y++) {
    for (let x = 0; x < side; x++) {
      if (modules[(y >> 2) - 4]?.[(x >> 2) - 4]) pixels.fill(0, (y * side + x) * 4, (y * side + x) * 4 + 3);
    }
  }
  return jsQR(pixels, side, side);
}

test.each([
  ['1 byte', '7', 2],
  ['32 bytes', 'a'.repeat(32), 2],
  ['33 bytes', 'a'.repeat(33), 3],
  ['53 bytes', 'b'.repeat(53), 3],
  ['54 bytes', 'b'.repeat(54), 4],
  ['78 bytes', 'c'.repeat(78), 4],
  ['79 bytes', 'c'.repeat(79), 5],
  ['106 bytes', 'd'.repeat(106), 5],
  ['Chinese characters of three bytes each', '澄屿花园三期物业服务ok', 2],
  ['a share link', 'velmora:///house/detail/1948327650219483137', 3],
])('a code with %s can be scanned', (_, text, version) => {
  const code = scan(QrMatrix.encode(text) as QrMatrix);
  expect([code?.data, code?.version]).toEqual([text, version]);
});

test('blanks around a text are left out of the code, and an empty text becomes "user_0"', () => {
  expect(scan(QrMatrix.encode(' mine_42\n') as QrMatrix)?.data).toBe('mine_42');
  expect(scan(QrMatrix.encode('  ') as QrMatrix)?.data).toBe('user_0');
});

test('returns undefined for a text that is too long', () => {
  expect(QrMatrix.encode('e'.repeat(107))).toBeUndefined();
  expect(QrMatrix.encode('澄'.repeat(36))).toBeUndefined();
});

test('a code scans with a twelfth of it smudged, as much as its error correction promises', () => {
  const code = QrMatrix.encode('f'.repeat(106)) as QrMatrix;
  for (let y = 9; y < 33; y++) {
    for (let x = 33; x < 37; x++) (code.modules[y] as boolean[])[x] = !code.modules[y]?.[x];
  }
  expect(scan(code)?.data).toBe('f'.repeat(106));
});
