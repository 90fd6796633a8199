import { fileStore } from '@/platform/file_store';
import { getUrlHash } from './cache_paths';

/** Outside of `cacheDir`, where every file except the metadata counts as a video. */
const path = 'video_versions.json';

let versions: Promise<Record<string, string>> | undefined;

const load = () => {
  versions ??= fileStore
    .read(path)
    .then((text) => JSON.parse(text ?? '{}'))
    .catch(() => ({}));
  return versions;
};

/** The version of the file when its download began. The rest must be of the same one, or the file would be corrupt. */
export const getDownloadVersion = async (url: string) => (await load())[getUrlHash(url)];

/** Stores the version when a download begins. Without `version`, deletes it: the file is complete. */
export async function setDownloadVersion(url: string, version?: string) {
  const all = await load();
  const hash = getUrlHash(url);
  if (all[hash] === version) return;
  if (version === undefined) delete all[hash];
  else all[hash] = version;
  await fileStore.write(path, JSON.stringify(all)).catch(() => {
    // After a restart of the app, the download then continues without comparing versions.
  });
}
