import { toBase64 } from './base64';
import { isNative } from './native';

/** Where pictures go that the resident wants to keep. */
export interface PhotoAlbum {
  /** Asks the resident where the phone wants that; answers whether pictures may be added. */
  requestAccess(): Promise<boolean>;
  save(png: Uint8Array, name: string): Promise<void>;
}

const browser: PhotoAlbum = {
  requestAccess: async () => true,
  async save(png, name) {
    const link = document.createElement('a');
    link.href = URL.createObjectURL(new Blob([png as BlobPart], { type: 'image/png' }));
    link.download = name;
    link.click();
    URL.revokeObjectURL(link.href);
  },
};

/** The phone's documents, until its shell can reach the album: there the resident finds pictures with "文件". */
const phone: PhotoAlbum = {
  async requestAccess() {
    const { Filesystem } = await import('@capacitor/filesystem');
    return (await Filesystem.requestPermissions()).publicStorage === 'granted';
  },
  async save(png, name) {
    const { Directory, Filesystem } = await import('@capacitor/filesystem');
    await Filesystem.writeFile({ path: name, data: toBase64(png), directory: Directory.Documents });
  },
};

export const photoAlbum: PhotoAlbum = isNative() ? phone : browser;
