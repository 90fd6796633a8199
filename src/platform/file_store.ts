import { toBase64 } from './base64';
import { withTimeout } from './clock';
import { isNative } from './native';
import { queue } from './queue';

export interface StoredFile {
  path: string;
  size: number;
}

/** `length` bytes of a file in `fileStore`, after its first `from`. */
export interface FilePart {
  file: string;
  from: number;
  length: number;
}

/** What a player has to know of a file that is still being downloaded. */
export interface GrowingFile {
  /** Length of the complete file, in bytes. */
  size: number;
  /** URL from which the player gets the rest if the download stops. */
  source: string;
}

/**
 * Files by paths such as "folder/name"; folders are created as needed. The phone may delete the files of `fileStore`
 * whenever it needs space, so that is only for files that can be fetched again.
 */
export interface FileStore {
  /** Length in bytes, or undefined without such a file. */
  size(path: string): Promise<number | undefined>;
  read(path: string): Promise<string | undefined>;
  /** Replaces the whole file. */
  write(path: string, data: string | Uint8Array): Promise<void>;
  /** Appends to a file; rejects if there is none. Only phones can append a `FilePart`. */
  append(path: string, data: Uint8Array | FilePart): Promise<void>;
  /** Every file below a folder, at any depth. */
  list(folder: string): Promise<StoredFile[]>;
  /** Deletes a file, or a folder with all that it holds. */
  remove(path: string): Promise<void>;
  /** URL from which this page can load or play the file; undefined if it can't. */
  address(path: string, growing?: GrowingFile): Promise<string | undefined>;
}

interface Call {
  resolve(result: never): void;
  reject(error: Error): void;
}

/** Files in the browser's private file system. Only workers may append to them, so a worker does everything. */
class BrowserFiles implements FileStore {
  #worker?: Worker;
  #calls = new Map<number, Call>();
  #lastId = 0;
  #server?: Promise<boolean>;

  size = (path: string) => this.#call<number | undefined>('size', path);
  read = (path: string) => this.#call<string | undefined>('read', path);
  write = (path: string, data: string | Uint8Array) => this.#call<void>('write', path, data);
  append = (path: string, data: Uint8Array) => this.#call<void>('append', path, data);
  list = (folder: string) => this.#call<StoredFile[]>('list', folder);
  remove = (path: string) => this.#call<void>('remove', path);

  async address(path: string, growing?: GrowingFile) {
    this.#server ??= startServer();
    if (!(await this.#server)) return undefined;
    if (!growing) return `stored/${path}`;
    const source = new URL(growing.source, document.baseURI).href;
    return `stored/${path}?${new URLSearchParams({ size: `${growing.size}`, source })}`;
  }

  #call<Result>(operation: keyof FileStore, path: string, data?: string | Uint8Array) {
    this.#worker ??= this.#startWorker();
    const id = ++this.#lastId;
    this.#worker.postMessage({ id, operation, path, data });
    return new Promise<Result>((resolve, reject) => this.#calls.set(id, { resolve, reject }));
  }

  #startWorker() {
    const worker = new Worker(new URL('./file_store_worker.ts', import.meta.url), { type: 'module' });
    worker.onmessage = ({ data: { id, result, error } }) => {
      const call = this.#calls.get(id);
      this.#calls.delete(id);
      if (error) call?.reject(new Error(error));
      else call?.resolve(result as never);
    };
    return worker;
  }
}

/**
 * Starts the service worker `public/stored_files.js`, which answers this page's requests below "stored/". Resolves with
 * false if it can't run; stored files then have no URL.
 */
async function startServer(): Promise<boolean> {
  const workers = navigator.serviceWorker;
  if (!workers) return false;
  try {
    await workers.register('stored_files.js');
    const { active } = await workers.ready;
    if (workers.controller) return true;
    const inCharge = new Promise<void>((resolve) => {
      workers.addEventListener('controllerchange', () => resolve(), { once: true });
    });
    active?.postMessage('take charge');
    await withTimeout(2000, inCharge);
    return true;
  } catch {
    return false;
  }
}

/**
 * Android would work on several calls at once: an older write could then replace a newer one, and `size` could miss
 * bytes that are still being appended.
 */
const inTurn = queue();

/** One of the phone's folders, by way of Capacitor, which takes bytes as base64. */
export function phoneFiles(root: 'Cache' | 'LibraryNoCloud'): FileStore {
  const plugin = async () => {
    const { Directory, Encoding, Filesystem } = await import('@capacitor/filesystem');
    return { files: Filesystem, directory: Directory[root], encoding: Encoding.UTF8 };
  };
  const store: FileStore = {
    size: (path) =>
      inTurn(async () => {
        const { files, directory } = await plugin();
        return files.stat({ path, directory }).then(
          ({ size }) => size,
          () => undefined,
        );
      }),
    read: (path) =>
      inTurn(async () => {
        const { files, directory, encoding } = await plugin();
        return files.readFile({ path, directory, encoding }).then(
          ({ data }) => data as string,
          () => undefined,
        );
      }),
    write: (path, data) =>
      inTurn(async () => {
        const { files, directory, encoding } = await plugin();
        await files.writeFile(
          typeof data === 'string'
            ? { path, directory, data, encoding, recursive: true }
            : { path, directory, data: toBase64(data), recursive: true },
        );
      }),
    append: (path, data) =>
      inTurn(async () => {
        const { files, directory } = await plugin();
        // Rejects if the file has been deleted. Capacitor would create a new one, which lacks the beginning.
        await files.stat({ path, directory });
        if (data instanceof Uint8Array) return files.appendFile({ path, directory, data: toBase64(data) });
        const { internet } = await import('./internet_plugin');
        await internet.append({ ...data, to: path });
      }),
    async list(folder) {
      const { files, directory } = await plugin();
      const found = await files.readdir({ path: folder, directory }).catch(() => ({ files: [] }));
      const lists = found.files.map(({ name, type, size }) => {
        const path = `${folder}/${name}`;
        return type === 'directory' ? store.list(path) : [{ path, size }];
      });
      return (await Promise.all(lists)).flat();
    },
    async remove(path) {
      const { files, directory } = await plugin();
      const found = await files.stat({ path, directory }).catch(() => undefined);
      if (found?.type === 'directory') await files.rmdir({ path, directory, recursive: true });
      else if (found) await files.deleteFile({ path, directory });
    },
    async address(path, growing) {
      // Capacitor would tell the player the file's current length, and it would stop there.
      if (growing) return undefined;
      const { files, directory } = await plugin();
      const { Capacitor } = await import('@capacitor/core');
      const { uri } = await files.getUri({ path, directory });
      return new URL(Capacitor.convertFileSrc(uri)).pathname;
    },
  };
  return store;
}

/** Writes a file that may be too large for a single call to the phone, in parts of 1 MB. */
export async function writeInParts(store: FileStore, path: string, content: Blob) {
  const size = 1024 * 1024;
  await store.write(path, '');
  for (let at = 0; at < content.size; at += size)
    await store.append(path, new Uint8Array(await content.slice(at, at + size).arrayBuffer()));
}

export const fileStore: FileStore = isNative() ? phoneFiles('Cache') : new BrowserFiles();
