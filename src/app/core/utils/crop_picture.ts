import { Failure } from './failure';

export interface Crop {
  /** In pixels of the turned picture. */
  area: { x: number; y: number; width: number; height: number };
  /** Clockwise, in steps of 90 degrees. */
  rotation: number;
}

/** Part of a picture, as a JPEG of the same name. */
export async function cropPicture(picture: File, { area, rotation }: Crop): Promise<File> {
  const bitmap = await createImageBitmap(picture);
  const isOnSide = rotation % 180 !== 0;
  const [width, height] = isOnSide ? [bitmap.height, bitmap.width] : [bitmap.width, bitmap.height];
  const canvas = document.createElement('canvas');
  canvas.width = area.width;
  canvas.height = area.height;
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  context.fillStyle = 'white';
  context.fillRect(0, 0, area.width, area.height);
  context.translate(width / 2 - area.x, height / 2 - area.y);
  context.rotate((rotation * Math.PI) / 180);
  context.drawImage(bitmap, -bitmap.width / 2, -bitmap.height / 2);
  const jpeg = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.9));
  if (!jpeg) throw new Failure('图片编辑失败');
  return new File([jpeg], `${picture.name.replace(/\.\w+$/, '')}.jpg`, { type: 'image/jpeg' });
}
