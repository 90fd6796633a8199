import { Failure } from '@/app/core/utils/failure';

/** Where something is on a picture that is taken to be this wide. */
export const markWidth = 1000;
export type Spot = readonly [x: number, y: number];

/** A line drawn with a finger, or words. */
export type Mark = { colour: string } & ({ line: Spot[] } | { text: string; at: Spot });

export const lineWidth = 12;
export const textSize = 72;
/** Around words, so that they can be read on anything. */
export const outline = { colour: 'rgba(0, 0, 0, 0.45)', width: 10 };

/** Also for a mere tap, which leaves a dot. */
export const pathOf = (line: Spot[]): string =>
  `M${line.map((spot) => spot.join(' ')).join('L')}${line.length === 1 ? 'h0.1' : ''}`;

/** The picture with everything that was drawn and written on it, as a JPEG of the same name. */
export async function drawMarks(picture: File, marks: Mark[]): Promise<File> {
  const bitmap = await createImageBitmap(picture);
  const canvas = document.createElement('canvas');
  canvas.width = bitmap.width;
  canvas.height = bitmap.height;
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  context.fillStyle = 'white';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(bitmap, 0, 0);
  context.scale(bitmap.width / markWidth, bitmap.width / markWidth);
  const font = getComputedStyle(document.documentElement).getPropertyValue('--font');
  Object.assign(context, {
    lineCap: 'round',
    lineJoin: 'round',
    textAlign: 'center',
    textBaseline: 'middle',
  });
  context.font = `600 ${textSize}px ${font}`;
  for (const mark of marks) {
    if ('line' in mark) {
      Object.assign(context, { strokeStyle: mark.colour, lineWidth });
      context.stroke(new Path2D(pathOf(mark.line)));
    } else {
      Object.assign(context, {
        strokeStyle: outline.colour,
        lineWidth: outline.width,
        fillStyle: mark.colour,
      });
      context.strokeText(mark.text, ...mark.at);
      context.fillText(mark.text, ...mark.at);
    }
  }
  const jpeg = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.9));
  if (!jpeg) throw new Failure('图片编辑失败');
  return new File([jpeg], `${picture.name.replace(/\.\w+$/, '')}.jpg`, { type: 'image/jpeg' });
}
