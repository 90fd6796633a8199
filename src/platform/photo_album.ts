import { toBase64 } from './base64';
import { isNative } from './native';

/** Saves pictures to the phone's album. A browser downloads them instead. */
export interface PhotoAlbum {
  /** Shows the phone's permission dialog if needed. Resolves with false if the app may not add pictures. */
  save(picture: Uint8Array, name: string): Promise<boolean>;
}

const typeOf = (name: string) =>
  `image/${(name.split('.').pop() ?? '').toLowerCase().replace('jpg', 'jpeg')}`;

const browser: PhotoAlbum = {
  async save(picture, name) {
    const link = document.createElement('a');
    link.href = URL.createObjectURL(new Blob([picture as BlobPart], { type: typeOf(name) }));
    link.download = name;
    link.click();
    URL.revokeObjectURL(link.href);
    return true;
  },
};

const albumName = '澄屿坊';

/** On Android, pictures are saved in an album with the app's name, which is created if needed. iPhones need none. */
async function findAlbum(): Promise<string | undefined> {
  const { Capacitor } = await import('@capacitor/core');
  if (Capacitor.getPlatform() !== 'android') return undefined;
  const { Media } = await import('@capacitor-community/media');
  const find = async () => (await Media.getAlbums()).albums.find(({ name }) => name === albumName);
  let album = await find();
  if (!album) {
    await Media.createAlbum({ name: albumName });
    album = await find();
  }
  return album?.identifier;
}

const phone: PhotoAlbum = {
  async save(picture, name) {
    const { Media } = await import('@capacitor-community/media');
    try {
      await Media.savePhoto({
        path: `data:${typeOf(name)};base64,${toBase64(picture)}`,
        albumIdentifier: await findAlbum(),
        fileName: name.replace(/\.\w+$/, ''),
      });
      return true;
    } catch (error) {
      if ((error as { code?: string }).code === 'accessDenied') return false;
      throw error;
    }
  },
};

export const photoAlbum: PhotoAlbum = isNative() ? phone : browser;
