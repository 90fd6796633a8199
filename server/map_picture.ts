import { crc32, deflateSync } from 'node:zlib';

interface Picture {
  latitude: number;
  longitude: number;
  width: number;
  height: number;
  zoom: number;
  marker?: { latitude: number; longitude: number };
}

type Colour = [number, number, number];

const land: Colour = [245, 243, 238];
const estate: Colour = [238, 235, 228];
const house: Colour = [225, 221, 213];
const park: Colour = [200, 232, 190];
const water: Colour = [163, 210, 240];
const edge: Colour = [222, 214, 200];
const lane: Colour = [255, 255, 255];
const avenue: Colour = [255, 228, 158];
const pin: Colour = [237, 73, 73];

/** A number between 0 and 1 that looks random but is always the same for a cell of the town. */
const chance = (column: number, row: number, salt: number) => {
  const seed = Math.imul(column, 374_761_393) ^ Math.imul(row, 668_265_263) ^ Math.imul(salt, 974_634_777);
  const mixed = Math.imul(seed ^ (seed >>> 13), 1_274_126_177);
  return ((mixed ^ (mixed >>> 16)) >>> 0) / 2 ** 32;
};

/** How far a coordinate is from the nearest line of a grid. */
const toLine = (value: number, spacing: number) => Math.abs(value - Math.round(value / spacing) * spacing);

/** All pictures use the Mercator scale at 37.5° north, so that they fit together. Metres are exact only there. */
const squeeze = Math.cos((37.5 * Math.PI) / 180);
const earth = 6_378_137 * squeeze;
const eastOf = (longitude: number) => (earth * longitude * Math.PI) / 180;
const northOf = (latitude: number) => earth * Math.atanh(Math.sin((latitude * Math.PI) / 180));

/**
 * Draws a map of an invented town as a PNG: bent streets, a river, parks and houses. They depend only on the
 * coordinates, so they are at the same place in every picture. North is up, and the scale is that of the zoom level.
 */
export function drawMap({ latitude, longitude, width, height, zoom, marker }: Picture): Buffer {
  const metresPerPixel = (156_543.034 * squeeze) / 2 ** zoom;
  const stride = 1 + width * 3;
  const pixels = Buffer.alloc(height * stride);

  const paint = (at: number, colour: Colour, cover: number) => {
    if (cover <= 0) return;
    const share = Math.min(cover, 1);
    for (let i = 0; i < 3; i++) {
      const below = pixels[at + i] as number;
      pixels[at + i] = below + ((colour[i] as number) - below) * share;
    }
  };
  /** How much of a pixel a line covers that reaches `half` metres to each side. Makes edges soft. */
  const within = (distance: number, half: number) => (half - distance) / metresPerPixel + 0.5;

  for (let row = 0; row < height; row++) {
    for (let column = 0; column < width; column++) {
      const east = eastOf(longitude) + (column - width / 2) * metresPerPixel;
      const north = northOf(latitude) - (row - height / 2) * metresPerPixel;
      const u = east * 0.97 + north * 0.24 + 70 * Math.sin(north / 900);
      const v = north * 0.97 - east * 0.24 + 60 * Math.sin(east / 1100);
      const at = row * stride + 1 + column * 3;
      const [blockU, blockV] = [Math.floor(u / 400), Math.floor(v / 400)];
      const isPark = chance(blockU, blockV, 1) < 0.14;

      paint(at, isPark ? park : chance(blockU, blockV, 2) < 0.5 ? estate : land, 1);
      const lanes = Math.min(toLine(u, 400 / 3), toLine(v, 200));
      if (!isPark) {
        const [lotU, lotV] = [Math.floor(u / 33.3333), Math.floor(v / 25)];
        const deep = Math.min(toLine(u, 33.3333) - 6, toLine(v, 25) - 5);
        if (lanes > 12 && chance(lotU, lotV, 3) < 0.8) paint(at, house, within(-deep, 0));
        paint(at, edge, within(lanes, 6));
        paint(at, lane, within(lanes, 5));
      }
      const roads = Math.min(toLine(u, 400), toLine(v, 400));
      const avenues = Math.min(toLine(u, 1200), toLine(v, 1200));
      const river = Math.abs(v - 260 - Math.round((v - 260) / 2400) * 2400 + 90 * Math.sin(u / 500));
      paint(at, edge, within(roads, 10));
      paint(at, lane, within(roads, 9));
      paint(at, park, within(river, 62));
      paint(at, water, within(river, 45));
      const bridge = toLine(u, 400);
      if (river < 70) paint(at, lane, within(bridge, 9));
      paint(at, edge, within(avenues, 17));
      paint(at, avenue, within(avenues, 15));
    }
  }

  if (marker) {
    const x = width / 2 + (eastOf(marker.longitude) - eastOf(longitude)) / metresPerPixel;
    const y = height / 2 - (northOf(marker.latitude) - northOf(latitude)) / metresPerPixel;
    for (let row = Math.max(0, Math.floor(y - 44)); row < Math.min(height, y + 2); row++) {
      for (let column = Math.max(0, Math.floor(x - 18)); column < Math.min(width, x + 18); column++) {
        const head = Math.hypot(column - x, row - (y - 28));
        const tail = row > y - 28 ? Math.abs(column - x) - (y - row) * 0.52 : 99;
        const at = row * stride + 1 + column * 3;
        paint(at, lane, 17 - Math.min(head, tail + 15));
        paint(at, pin, 15 - Math.min(head, tail + 15));
        paint(at, lane, 6 - head);
      }
    }
  }
  return png(width, height, pixels);
}

function png(width: number, height: number, rows: Buffer): Buffer {
  const chunk = (type: string, data: Buffer) => {
    const body = Buffer.concat([Buffer.from(type), data]);
    const frame = Buffer.alloc(8);
    frame.writeUInt32BE(data.length);
    frame.writeUInt32BE(crc32(body), 4);
    return [frame.subarray(0, 4), body, frame.subarray(4)];
  };
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width);
  header.writeUInt32BE(height, 4);
  header.set([8, 2], 8);
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
  const parts = [
    ...chunk('IHDR', header),
    ...chunk('IDAT', deflateSync(rows)),
    ...chunk('IEND', Buffer.alloc(0)),
  ];
  return Buffer.concat([signature, ...parts]);
}
