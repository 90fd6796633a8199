import { charactersOf } from '@/app/core/utils/characters';

/** Positions and sizes of marks are for a picture of this width, whatever its real size. */
export const markWidth = 1000;
export type Spot = readonly [x: number, y: number];

interface Line {
  colour: string;
  line: readonly Spot[];
}

export const alignments = ['left', 'center', 'right'] as const;
/** What makes a text readable: an outline around its letters, or a box behind it, in the chosen colour or dark. */
export const grounds = ['outline', 'colour', 'veil'] as const;

/** A text, or an emoji if it has no `colour`. */
export interface Words {
  text: string;
  /** The middle of the text. */
  at: Spot;
  size: number;
  colour?: string;
  align: (typeof alignments)[number];
  ground: (typeof grounds)[number];
}

export type Mark = Line | Words;

const lineWidth = 12;
const lineHeight = 1.3;
const veil = 'rgba(0, 0, 0, 0.45)';

/** Breaks a text into lines that fit on the picture, between any two characters. */
function linesOf(context: CanvasRenderingContext2D, { text, size }: Words): string[] {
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

function measure(context: CanvasRenderingContext2D, words: Words) {
  const { size } = words;
  const font = getComputedStyle(document.documentElement).getPropertyValue('--font');
  context.font = `600 ${size}px ${font}`;
  const lines = linesOf(context, words);
  const width = Math.max(...lines.map((line) => context.measureText(line).width)) + size * 0.5;
  return { lines, width, height: lines.length * size * lineHeight };
}

/** Index of the topmost text or emoji at this spot, or -1. */
export const wordsAt = (context: CanvasRenderingContext2D, marks: readonly Mark[], [x, y]: Spot): number =>
  marks.findLastIndex((mark) => {
    if ('line' in mark) return false;
    const { width, height } = measure(context, mark);
    // Small texts get a larger touch area, since a thumb is wider than they are.
    const isNear = (distance: number, size: number) => Math.abs(distance) <= Math.max(size / 2, 60);
    return isNear(x - mark.at[0], width) && isNear(y - mark.at[1], height);
  });

/** The context has to be scaled so that the picture is `markWidth` wide. */
export function drawMark(context: CanvasRenderingContext2D, mark: Mark) {
  context.lineCap = 'round';
  context.lineJoin = 'round';
  if ('line' in mark) {
    context.strokeStyle = mark.colour;
    context.lineWidth = lineWidth;
    context.beginPath();
    for (const [x, y] of mark.line) context.lineTo(x, y);
    // A tap draws a dot. Canvases skip lines of zero length, so it gets a tiny one.
    const [first] = mark.line;
    if (first && mark.line.length === 1) context.lineTo(first[0] + 0.1, first[1]);
    context.stroke();
  } else drawWords(context, mark);
}

function drawWords(context: CanvasRenderingContext2D, words: Words) {
  const { at, size, colour, align, ground } = words;
  const { lines, width, height } = measure(context, words);
  const left = at[0] - width / 2;
  const top = at[1] - height / 2;
  const hasGround = colour !== undefined && ground !== 'outline';
  if (hasGround) {
    context.fillStyle = ground === 'colour' ? colour : veil;
    context.beginPath();
    context.roundRect(left, top, width, height, size * 0.2);
    context.fill();
  }
  context.textAlign = align;
  context.textBaseline = 'middle';
  const ink = colour ? inkOn(colour) : '#000';
  context.fillStyle = ground === 'colour' ? ink : (colour ?? ink);
  context.strokeStyle = ink;
  context.lineWidth = size * 0.14;
  const x = { left: left + size * 0.25, center: at[0], right: left + width - size * 0.25 }[align];
  for (const [i, line] of lines.entries()) {
    const y = top + (i + 0.5) * size * lineHeight;
    if (colour && !hasGround) context.strokeText(line, x, y);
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
