import { fileStore } from '@/platform/file_store';
import { getUrlHash } from './cache_paths';

/** Lies beside the cache's folder, in which every file but the metadata is a video. */
const path = 'video_versions.json';

let versions: Promise<Record<string, string>> | undefined;

const load = () => {
  versions ??= fileStore
    .read(path)
    .then((text) => JSON.parse(text ?? '{}'))
    .catch(() => ({}));
  return versions;
};

/** Which version of a file a download has begun with: two halves of different ones would pass for a whole. */
export const begunVersion = async (url: string) => (await load())[getUrlHash(url)];

/** Without a version, all of the file is there. */
export async function noteVersion(url: string, version?: string) {
  const all = await load();
  const hash = getUrlHash(url);
  if (all[hash] === version) return;
  if (version === undefined) delete all[hash];
  else all[hash] = version;
  await fileStore.write(path, JSON.stringify(all)).catch(() => {
    // The next part is then taken on trust.
  });
}
