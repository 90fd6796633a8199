import { charactersOf } from '@/app/core/utils/characters';

/** Positions and sizes of marks are for a picture of this width, whatever its real size. */
export const markWidth = 1000;
export type Spot = readonly [x: number, y: number];

interface Line {
  kind: 'line';
  colour: string;
  spots: readonly Spot[];
}

interface Emoji {
  kind: 'emoji';
  text: string;
  /** The middle of the emoji. */
  at: Spot;
  size: number;
}

export const alignments = ['left', 'center', 'right'] as const;
/** What makes a text readable: an outline around its letters, or a box behind it, in the chosen colour or dark. */
export const grounds = ['outline', 'colour', 'veil'] as const;

export interface Words {
  kind: 'words';
  text: string;
  /** The middle of the text. */
  at: Spot;
  size: number;
  colour: string;
  align: (typeof alignments)[number];
  ground: (typeof grounds)[number];
}

/** Marks that can be selected, moved and resized. */
export type Sticker = Emoji | Words;
export type Mark = Line | Sticker;

const lineWidth = 12;
const lineHeight = 1.3;
const veil = 'rgba(0, 0, 0, 0.45)';

/** Breaks a text into lines that fit on the picture, between any two characters. */
function linesOf(context: CanvasRenderingContext2D, { text, size }: Sticker): string[] {
  const widest = markWidth * 0.96 - size * 0.5;
  return text.split('\n').flatMap((paragraph) => {
    const lines = [''];
    for (const { segment } of charactersOf(paragraph)) {
      const line = lines.at(-1) + segment;
      if (line === segment || context.measureText(line).width <= widest) lines[lines.length - 1] = line;
      else lines.push(segment);
    }
    return lines;
  });
}

function setFont(context: CanvasRenderingContext2D, size: number) {
  const font = getComputedStyle(document.documentElement).getPropertyValue('--font');
  context.font = `600 ${size}px ${font}`;
}

function measure(context: CanvasRenderingContext2D, sticker: Sticker) {
  const { size } = sticker;
  setFont(context, size);
  const lines = linesOf(context, sticker);
  const width = Math.max(...lines.map((line) => context.measureText(line).width)) + size * 0.5;
  return { lines, width, height: lines.length * size * lineHeight };
}

/** Index of the topmost text or emoji at this spot, or -1. */
export const stickerAt = (context: CanvasRenderingContext2D, marks: readonly Mark[], [x, y]: Spot): number =>
  marks.findLastIndex((mark) => {
    if (mark.kind === 'line') return false;
    const { width, height } = measure(context, mark);
    // Small texts get a larger touch area, since a thumb is wider than they are.
    const isNear = (distance: number, size: number) => Math.abs(distance) <= Math.max(size / 2, 60);
    return isNear(x - mark.at[0], width) && isNear(y - mark.at[1], height);
  });

/** The context has to be scaled so that the picture is `markWidth` wide. */
export function drawMark(context: CanvasRenderingContext2D, mark: Mark) {
  context.lineCap = 'round';
  context.lineJoin = 'round';
  if (mark.kind === 'line') drawLine(context, mark);
  else if (mark.kind === 'emoji') drawEmoji(context, mark);
  else drawWords(context, mark);
}

function drawLine(context: CanvasRenderingContext2D, { colour, spots }: Line) {
  context.strokeStyle = colour;
  context.lineWidth = lineWidth;
  context.beginPath();
  for (const [x, y] of spots) context.lineTo(x, y);
  // A tap draws a dot. Canvases skip lines of zero length, so it gets a tiny one.
  const [first] = spots;
  if (first && spots.length === 1) context.lineTo(first[0] + 0.1, first[1]);
  context.stroke();
}

function drawEmoji(context: CanvasRenderingContext2D, { text, at, size }: Emoji) {
  setFont(context, size);
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.fillStyle = '#000';
  context.fillText(text, ...at);
}

function drawWords(context: CanvasRenderingContext2D, words: Words) {
  const { at, size, colour, align, ground } = words;
  const { lines, width, height } = measure(context, words);
  const left = at[0] - width / 2;
  const top = at[1] - height / 2;
  if (ground !== 'outline') {
    context.fillStyle = ground === 'colour' ? colour : veil;
    context.beginPath();
    context.roundRect(left, top, width, height, size * 0.2);
    context.fill();
  }
  context.textAlign = align;
  context.textBaseline = 'middle';
  const ink = inkOn(colour);
  context.fillStyle = ground === 'colour' ? ink : colour;
  context.strokeStyle = ink;
  context.lineWidth = size * 0.14;
  const x = { left: left + size * 0.25, center: at[0], right: left + width - size * 0.25 }[align];
  for (const [i, line] of lines.entries()) {
    const y = top + (i + 0.5) * size * lineHeight;
    if (ground === 'outline') context.strokeText(line, x, y);
    context.fillText(line, x, y);
  }
}

/** Dark on light colours, light on dark ones. */
function inkOn(colour: string): string {
  const [red = 0, green = 0, blue = 0] = (colour.match(/\w\w/g) ?? []).map((part) =>
    Number.parseInt(part, 16),
  );
  return 0.3 * red + 0.59 * green + 0.11 * blue > 160 ? '#333333' : '#ffffff';
}
