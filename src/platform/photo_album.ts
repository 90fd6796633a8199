import { toBase64 } from './base64';
import { isNative, systemName } from './native';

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

async function addToAlbum(path: string, fileName: string) {
  const { Media } = await import('@capacitor-community/media');
  if (systemName() === 'iOS') return Media.savePhoto({ path });
  const { path: folder } = await Media.getAlbumsPath();
  const saveIn = async (album: string) => {
    // Fails if the album is there already.
    await Media.createAlbum({ name: album }).catch(() => undefined);
    return Media.savePhoto({ path, albumIdentifier: `${folder}/${album}`, fileName });
  };
  // Android deletes the plugin's own folder with the app. Before Android 11, apps may not write anywhere else.
  return saveIn('../../../Pictures/澄屿坊').catch(() => saveIn('澄屿坊'));
}

const phone: PhotoAlbum = {
  async save(picture, name) {
    try {
      await addToAlbum(`data:${typeOf(name)};base64,${toBase64(picture)}`, name.replace(/\.\w+$/, ''));
      return true;
    } catch (error) {
      if ((error as { code?: string }).code === 'accessDenied') return false;
      throw error;
    }
  },
};

export const photoAlbum: PhotoAlbum = isNative() ? phone : browser;
