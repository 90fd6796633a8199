interface QrKind {
  version: number;
  /** Bytes of data, and of error correction behind them. */
  dataCodewords: number;
  ecCodewords: number;
}

/** The supported versions, with error correction level L. Each holds two bytes less of text than `dataCodewords`. */
const kinds: QrKind[] = [
  { version: 2, dataCodewords: 34, ecCodewords: 10 },
  { version: 3, dataCodewords: 55, ecCodewords: 15 },
  { version: 4, dataCodewords: 80, ecCodewords: 20 },
  { version: 5, dataCodewords: 108, ecCodewords: 26 },
];

/** Error correction level L, mask pattern 0. */
const formatBits = 0x77c4;

/** A QR code as squares, `modules[row][column]`; true is dark. */
export class QrMatrix {
  readonly size: number;
  readonly modules: boolean[][];
  /** True for the squares of the fixed patterns, which hold no data. */
  readonly #isFunction: boolean[][];

  /** Undefined for a text of more than 106 bytes. */
  static encode(data: string): QrMatrix | undefined {
    const bytes = new TextEncoder().encode(data.trim() || 'user_0');
    const kind = kinds.find(({ dataCodewords }) => bytes.length + 2 <= dataCodewords);
    return kind && new QrMatrix(bytes, kind);
  }

  private constructor(bytes: Uint8Array, kind: QrKind) {
    this.size = 4 * kind.version + 17;
    const grid = () => Array.from({ length: this.size }, () => new Array<boolean>(this.size).fill(false));
    this.modules = grid();
    this.#isFunction = grid();
    this.#drawFunctionPatterns();
    this.#drawCodewords(buildCodewords(bytes, kind));
  }

  /** The dark squares as an SVG path, one unit each. Neighbours in a row are drawn as one rectangle. */
  get path(): string {
    return this.modules
      .flatMap((row, y) => {
        const runs: string[] = [];
        for (let x = 0; x < this.size; x++) {
          const start = x;
          while (row[x]) x++;
          if (x > start) runs.push(`M${start} ${y}h${x - start}v1h${start - x}z`);
        }
        return runs;
      })
      .join('');
  }

  #set(x: number, y: number, isDark: boolean) {
    const row = this.modules[y];
    if (!row || x < 0 || x >= this.size) return;
    row[x] = isDark;
    (this.#isFunction[y] as boolean[])[x] = true;
  }

  #drawFunctionPatterns() {
    const last = this.size - 1;
    for (let i = 8; i < last - 7; i++) {
      this.#set(i, 6, i % 2 === 0);
      this.#set(6, i, i % 2 === 0);
    }
    this.#drawRings(3, 3, 4);
    this.#drawRings(last - 3, 3, 4);
    this.#drawRings(3, last - 3, 4);
    this.#drawRings(last - 6, last - 6, 2);
    this.#drawFormatBits();
  }

  /** Draws a finder pattern with its light border (radius 4) or the alignment pattern (radius 2). */
  #drawRings(centreX: number, centreY: number, radius: number) {
    const light = radius === 4 ? [2, 4] : [1];
    for (let dy = -radius; dy <= radius; dy++) {
      for (let dx = -radius; dx <= radius; dx++) {
        const distance = Math.max(Math.abs(dx), Math.abs(dy));
        this.#set(centreX + dx, centreY + dy, !light.includes(distance));
      }
    }
  }

  #drawFormatBits() {
    const last = this.size - 1;
    for (let i = 0; i < 15; i++) {
      const isDark = ((formatBits >> i) & 1) === 1;
      // Both copies skip the timing patterns in row and column 6.
      if (i < 8) {
        this.#set(8, i < 6 ? i : i + 1, isDark);
        this.#set(last - i, 8, isDark);
      } else {
        this.#set(i === 8 ? 7 : 14 - i, 8, isDark);
        this.#set(8, last - 14 + i, isDark);
      }
    }
    this.#set(8, last - 7, true);
  }

  /** In pairs of columns from the right, up and down in turn. */
  #drawCodewords(codewords: number[]) {
    let bit = 0;
    for (let right = this.size - 1; right >= 1; right -= 2) {
      if (right === 6) right = 5;
      const isUpward = ((right + 1) & 2) === 0;
      for (let i = 0; i < this.size; i++) {
        const y = isUpward ? this.size - 1 - i : i;
        for (const x of [right, right - 1]) {
          if (this.#isFunction[y]?.[x]) continue;
          const value = ((codewords[bit >> 3] ?? 0) >> (7 - (bit & 7))) & 1;
          bit++;
          (this.modules[y] as boolean[])[x] = (value === 1) !== ((x + y) % 2 === 0);
        }
      }
    }
  }
}

function buildCodewords(bytes: Uint8Array, { dataCodewords, ecCodewords }: QrKind): number[] {
  // 4 bits for the mode (4: bytes) and 8 for the length come first, so the bytes of the text are shifted by 4 bits.
  const halves = [
    4,
    bytes.length >> 4,
    bytes.length & 15,
    ...Array.from(bytes).flatMap((byte) => [byte >> 4, byte & 15]),
    0,
  ];
  const data: number[] = [];
  for (let i = 0; i < halves.length; i += 2)
    data.push(((halves[i] as number) << 4) | (halves[i + 1] as number));
  for (let pad = 0xec; data.length < dataCodewords; pad ^= 0xec ^ 0x11) data.push(pad);
  return [...data, ...errorCorrection(data, ecCodewords)];
}

/** The powers of 2 in GF(256), the field in which QR codes calculate, and their logarithms. */
const exp: number[] = [];
const log: number[] = [];
for (let i = 0, value = 1; i < 255; i++) {
  exp[i] = exp[i + 255] = value;
  log[value] = i;
  value = (value << 1) ^ (value > 127 ? 0x11d : 0);
}
const multiply = (a: number, b: number) =>
  a === 0 || b === 0 ? 0 : (exp[(log[a] as number) + (log[b] as number)] as number);

/** Reed–Solomon code: the remainder of the data polynomial, divided by the generator polynomial of that degree. */
function errorCorrection(data: number[], degree: number): number[] {
  let generator = [1];
  for (let i = 0; i < degree; i++) {
    generator = [...generator, 0].map(
      (value, j) => value ^ multiply(generator[j - 1] ?? 0, exp[i] as number),
    );
  }
  const rest = [...data, ...new Array<number>(degree).fill(0)];
  data.forEach((_, i) => {
    const factor = rest[i] as number;
    generator.forEach((value, j) => {
      rest[i + j] = (rest[i + j] as number) ^ multiply(value, factor);
    });
  });
  return rest.slice(data.length);
}
