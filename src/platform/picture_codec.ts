export interface Picture {
  width: number;
  /** The picture at that width, as JPEG; quality runs from 0 to 100. */
  toJpeg(width: number, quality: number): Promise<Uint8Array>;
}

/** Undefined for bytes that are no picture. */
export async function decodePicture(bytes: Uint8Array): Promise<Picture | undefined> {
  const bitmap = await createImageBitmap(new Blob([bytes as BlobPart])).catch(() => undefined);
  if (!bitmap) return undefined;
  return {
    width: bitmap.width,
    async toJpeg(width, quality) {
      const canvas = document.createElement('canvas');
      canvas.width = width;
      canvas.height = Math.max(1, Math.round((bitmap.height * width) / bitmap.width));
      const context = canvas.getContext('2d') as CanvasRenderingContext2D;
      // JPEG knows no transparency, and nothing would be black.
      context.fillStyle = 'white';
      context.fillRect(0, 0, canvas.width, canvas.height);
      context.drawImage(bitmap, 0, 0, canvas.width, canvas.height);
      const blob = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', quality / 100));
      return new Uint8Array((await blob?.arrayBuffer()) ?? []);
    },
  };
}
