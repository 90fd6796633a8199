import { phoneFiles, writeInParts } from './file_store';
import { isNative } from './native';

/** Files that are kept on this phone until they can be sent, also across restarts. */
export interface PendingUploads {
  put(key: string, file: Blob): Promise<void>;
  get(key: string): Promise<Blob | undefined>;
  remove(key: string): Promise<void>;
}

const store = 'files';

function open(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open('kept', 1);
    request.onupgradeneeded = () => request.result.createObjectStore(store);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

async function run<Result>(mode: IDBTransactionMode, work: (files: IDBObjectStore) => IDBRequest<Result>) {
  const database = await open();
  try {
    return await new Promise<Result>((resolve, reject) => {
      const transaction = database.transaction(store, mode);
      const request = work(transaction.objectStore(store));
      transaction.oncomplete = () => resolve(request.result);
      // If the phone is full, the transaction aborts, but the request has no error.
      transaction.onabort = () => reject(transaction.error);
    });
  } finally {
    database.close();
  }
}

const browser: PendingUploads = {
  async put(key, file) {
    await run('readwrite', (files) => files.put(file, key));
  },
  get: (key) => run<Blob | undefined>('readonly', (files) => files.get(key)),
  async remove(key) {
    await run('readwrite', (files) => files.delete(key));
  },
};

/**
 * Phones store the files outside of the web view: when another resident has signed in, everything that it has stored is
 * deleted, with their sign-ins to other sites.
 */
function onPhone(): PendingUploads {
  const files = phoneFiles('LibraryNoCloud');
  const pathOf = (key: string) => `kept/${key}`;
  const typePathOf = (key: string) => `kept/${key}.type`;
  return {
    async put(key, file) {
      await writeInParts(files, pathOf(key), file);
      // Written last: a file without its type is incomplete.
      await files.write(typePathOf(key), file.type);
    },
    async get(key) {
      const type = await files.read(typePathOf(key));
      const address = type !== undefined && (await files.address(pathOf(key)));
      const reply = address ? await fetch(address) : undefined;
      return reply?.ok ? new Blob([await reply.arrayBuffer()], { type }) : undefined;
    },
    async remove(key) {
      await files.remove(typePathOf(key));
      await files.remove(pathOf(key));
    },
  };
}

export const pendingUploads: PendingUploads = isNative() ? onPhone() : browser;
