import { clock } from './clock';
import { queue } from './queue';

export interface Picture {
  width: number;
  height: number;
  /** The picture at that width, as JPEG; quality runs from 0 to 100. */
  toJpeg(width: number, quality: number): Promise<Uint8Array>;
  /** Frees its memory at once: 200 MB for a photo of 50 megapixels. */
  close(): void;
}

/** Whether a file is in the format of iPhones' pictures, which is named in its bytes 4 to 12. */
async function isHeic(file: Blob): Promise<boolean> {
  const name = new TextDecoder('latin1').decode(await file.slice(4, 12).arrayBuffer());
  return /^ftyp(he|mi|ms)/.test(name);
}

const inTurn = queue();
let heicWorker: Worker | undefined;
let cancelEnd = () => {};

function endHeicWorker() {
  heicWorker?.terminate();
  heicWorker = undefined;
}

/**
 * Reads the picture in a worker. That ends soon after the last one, because it keeps 300 MB for photos of 12 megapixels;
 * not at once, because its first picture takes twice as long as the others.
 */
const decodeHeic = (file: Blob) =>
  inTurn(async () => {
    cancelEnd();
    heicWorker ??= new Worker(new URL('./heic_worker.ts', import.meta.url), { type: 'module' });
    const worker = heicWorker;
    const bitmap = await new Promise<ImageBitmap | undefined>((resolve) => {
      worker.onmessage = ({ data }) => resolve(data);
      worker.onerror = () => resolve(undefined);
      worker.postMessage(file);
    });
    if (bitmap) cancelEnd = clock.after(5000, endHeicWorker);
    else endHeicWorker();
    return bitmap;
  });

async function toBitmap(file: Blob): Promise<ImageBitmap | undefined> {
  try {
    return await createImageBitmap(file);
  } catch {
    // The decoder has 3 MB, so it is only loaded if the web view can't read such a picture itself.
    return (await isHeic(file).catch(() => false)) ? decodeHeic(file) : undefined;
  }
}

/** Undefined for bytes that are no picture, or that can't be read, as in the cloud without a network. */
export async function decodePicture(bytes: Uint8Array | Blob): Promise<Picture | undefined> {
  const bitmap = await toBitmap(new Blob([bytes as BlobPart]));
  if (!bitmap) return undefined;
  return {
    width: bitmap.width,
    height: bitmap.height,
    async toJpeg(width, quality) {
      const canvas = document.createElement('canvas');
      canvas.width = width;
      canvas.height = Math.max(1, Math.round((bitmap.height * width) / bitmap.width));
      const context = canvas.getContext('2d') as CanvasRenderingContext2D;
      // JPEG has no transparency: transparent parts would turn black.
      context.fillStyle = 'white';
      context.fillRect(0, 0, canvas.width, canvas.height);
      context.imageSmoothingQuality = 'high';
      context.drawImage(bitmap, 0, 0, canvas.width, canvas.height);
      const blob = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', quality / 100));
      return new Uint8Array((await blob?.arrayBuffer()) ?? []);
    },
    close: () => bitmap.close(),
  };
}
