import { registerPlugin } from '@capacitor/core';
import { clock } from './clock';
import { fileStore } from './file_store';
import { keepAwakeDuring } from './keep_awake';
import { CameraFailure } from './live_camera';
import { isNative, systemName } from './native';

export type Lens = 'front' | 'back';

/** In bytes. The server takes no larger videos, and they might not fit into the web view's memory. */
export const largestVideo = 50 * 1024 * 1024;

/** For pictures that are uploaded: the longest side in pixels, and the quality of the JPEG in percent. */
export const pictureLimits = { side: 2048, quality: 88 };

export class VideoTooLarge extends Error {}

function checkVideos(sizes: number[]) {
  if (sizes.some((size) => size > largestVideo)) throw new VideoTooLarge();
}

/** Lets the resident choose files on the phone. Resolves without any if they cancel. */
export interface FilePicker {
  /**
   * Pictures and videos from the phone's album, in the order chosen. Some phones allow more than `limit`. Rejects with
   * `VideoTooLarge` if a video is larger than `largestVideo`. Calls `onChoice` if the phone then takes long to load them.
   */
  album(kind: 'pictures' | 'all', limit: number, onChoice?: () => void): Promise<File[]>;
  /** Opens the phone's camera app to take a photo. */
  photo(lens: Lens): Promise<File | undefined>;
  /** Any file; `accept` lists types or endings, as in ".pdf,.docx". */
  file(accept: string): Promise<File | undefined>;
}

function ask(settings: { accept: string; multiple?: boolean; capture?: string }): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), { type: 'file', ...settings });
  return new Promise((resolve) => {
    const end = () => {
      stopWaiting();
      window.removeEventListener('pointerdown', end, true);
      resolve([...(input.files ?? [])]);
    };
    input.onchange = end;
    input.oncancel = end;
    // Older web views don't send "cancel". There, the next touch on the page shows that nothing was chosen. Touches at the
    // beginning don't count, such as the second of a double tap: the phone takes a moment to open the choice.
    const stopWaiting = clock.after(3000, () => window.addEventListener('pointerdown', end, true));
    input.click();
  });
}

const browser: FilePicker = {
  async album(kind, limit) {
    const accept = kind === 'pictures' ? 'image/*' : 'image/*,video/*';
    const files = await ask({ accept, multiple: limit > 1 });
    checkVideos(files.map(({ type, size }) => (type.startsWith('video/') ? size : 0)));
    return files;
  },
  async photo(lens) {
    return (await ask({ accept: 'image/*', capture: lens === 'front' ? 'user' : 'environment' }))[0];
  },
  async file(accept) {
    return (await ask({ accept }))[0];
  },
};

const plugin = () => import('@capacitor/camera');

/** On iPhones, Capacitor sends films without headers, and `fetch` then doesn't know their type. */
const filmTypes: Record<string, string> = { mov: 'video/quicktime', mp4: 'video/mp4', m4v: 'video/mp4' };

async function readFile(address = ''): Promise<File> {
  const blob = await (await fetch(address)).blob();
  const name = decodeURIComponent(address.split(/[?#]/)[0]?.split('/').pop() ?? '');
  const ending = name.split('.').pop()?.toLowerCase() ?? '';
  return new File([blob], name, { type: blob.type || filmTypes[ending] });
}

async function unlessCancelled<T>(choice: Promise<T>): Promise<T | undefined> {
  const { CameraErrorCode } = await plugin();
  const cancelled: unknown[] = [CameraErrorCode.TakePhotoCancelled, CameraErrorCode.ChooseMediaCancelled];
  const refused: unknown[] = [
    CameraErrorCode.CameraPermissionDenied,
    CameraErrorCode.GalleryPermissionDenied,
  ];
  return choice.catch((error) => {
    if (cancelled.includes(error.code)) return undefined;
    if (error.code === CameraErrorCode.NoCameraAvailable) throw new CameraFailure('missing');
    throw refused.includes(error.code) ? new CameraFailure('refused') : error;
  });
}

/** The album of iPhones, see `plugins/phone`. */
interface Plugin {
  /** Resolves with an id for each file, or without any if the resident cancels. */
  choose(options: { hasFilms: boolean; limit: number }): Promise<{ ids: string[] }>;
  /** Copies a file into `fileStore`; large pictures are scaled down, and films if they then fit into `largestVideo`. */
  save(
    options: { id: string; hasFilms: boolean; largestVideo: number } & typeof pictureLimits,
  ): Promise<{ path: string; size: number }>;
}

const iphoneAlbum = registerPlugin<Plugin>('Album');

/**
 * Capacitor's own album would give films without the cuts that the resident has made, and in HDR, which loses its colours
 * when the app converts it.
 */
async function chooseOnIphone(hasFilms: boolean, limit: number, onChoice?: () => void): Promise<File[]> {
  const { ids } = await iphoneAlbum.choose({ hasFilms, limit });
  if (ids.length > 0) onChoice?.();
  const files: File[] = [];
  for (const id of ids) {
    const options = { id, hasFilms, largestVideo, ...pictureLimits };
    // Converting a film can take longer than an untouched iPhone stays on, and iOS stops it once the phone is locked.
    const copy = await keepAwakeDuring(iphoneAlbum.save(options)).catch(() => undefined);
    try {
      checkVideos([copy?.size ?? 0]);
      // Files in the cloud can't be loaded without a network. As empty ones, they are reported as unreadable.
      files.push(copy ? await readFile(await fileStore.address(copy.path)) : new File([], ''));
    } finally {
      if (copy) fileStore.remove(copy.path).catch(() => undefined);
    }
  }
  return files;
}

/** On Android, the plugin leaves photos in the app's cache, and copies of some pictures and films from the album. */
function deleteCached(address = '') {
  const name = /\/cache\/([\w-]+\.\w+)$/.exec(address)?.[1];
  if (name) fileStore.remove(name).catch(() => undefined);
}

/** The album of Android 13 returns pictures in random order. The oldest has the lowest number. */
function sortByAge(choices: { webPath?: string }[]) {
  if (choices.every(({ webPath }) => webPath?.includes('/picker/')))
    choices.sort((one, other) => `${one.webPath}`.localeCompare(`${other.webPath}`, 'en', { numeric: true }));
}

/**
 * The phone scales pictures down before they reach the web view: a few large ones would fill its memory. Android
 * doesn't do so with those of the album.
 */
const fit = {
  quality: pictureLimits.quality,
  targetWidth: pictureLimits.side,
  targetHeight: pictureLimits.side,
  correctOrientation: true,
};

const phone: FilePicker = {
  async album(kind, limit, onChoice) {
    if (systemName() === 'iOS') return chooseOnIphone(kind === 'all', limit, onChoice);
    const { Device } = await import('@capacitor/device');
    const { androidSDKVersion = 34 } = await Device.getInfo();
    // Before version 13, most Androids have no album that the plugin could open. It shows the phone's folders instead, and
    // some pictures there end the app: the plugin opens them by their paths, which isn't allowed. The web view opens the
    // album of the phone's maker. Asked for pictures and films, some show only pictures.
    if (kind === 'pictures' && androidSDKVersion < 33) return browser.album(kind, limit);
    const { Camera, MediaType, MediaTypeSelection } = await plugin();
    const mediaType = kind === 'pictures' ? MediaTypeSelection.Photo : MediaTypeSelection.All;
    // Only the size of films is needed. For the metadata of a picture, Android decodes it twice more at its full size.
    const many = { allowMultipleSelection: limit > 1, limit, includeMetadata: kind === 'all' };
    const reply = new AbortController();
    // The plugin replies once it has read the files. Before that, PhoneActivity.java tells that some were chosen.
    if (onChoice) window.addEventListener('albumChoice', onChoice, { signal: reply.signal });
    const choice = Camera.chooseFromGallery({ mediaType, ...many, ...fit }).finally(() => reply.abort());
    const { results = [] } = (await unlessCancelled(choice)) ?? {};
    if (androidSDKVersion === 33) sortByAge(results);
    try {
      checkVideos(results.map(({ type, metadata }) => (type === MediaType.Video && metadata?.size) || 0));
      return await Promise.all(results.map(({ webPath }) => readFile(webPath)));
    } finally {
      for (const { webPath } of results) deleteCached(webPath);
    }
  },
  async photo(lens) {
    const { Camera, CameraDirection } = await plugin();
    if (systemName() === 'iOS') {
      // The plugin would answer a refusal in English.
      const { camera } = await Camera.requestPermissions({ permissions: ['camera'] });
      if (camera === 'denied') throw new CameraFailure('refused');
    }
    const cameraDirection = lens === 'front' ? CameraDirection.Front : CameraDirection.Rear;
    const photo = await unlessCancelled(Camera.takePhoto({ cameraDirection, ...fit }));
    return photo && readFile(photo.webPath).finally(() => deleteCached(photo.webPath));
  },
  file: browser.file,
};

export const filePicker: FilePicker = isNative() ? phone : browser;
