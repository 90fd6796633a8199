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

async function toBitmap(file: Blob): Promise<ImageBitmap | undefined> {
  try {
    return await createImageBitmap(file);
  } catch {
    if (!(await isHeic(file).catch(() => false))) return undefined;
    // This decoder has 3 MB, so it is only loaded if the web view can't read such a picture itself.
    const { heicTo } = await import('heic-to/csp');
    return heicTo({ blob: file, type: 'bitmap' }).catch(() => undefined);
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
