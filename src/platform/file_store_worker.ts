import type { FileStore, StoredFile } from './file_store';

interface Request {
  id: number;
  operation: keyof FileStore;
  path: string;
  data: string | Uint8Array<ArrayBuffer>;
}

// TypeScript's types for web pages lack this method, which only workers have.
interface WritableHandle extends FileSystemFileHandle {
  createSyncAccessHandle(): Promise<{
    getSize(): number | Promise<number>;
    write(data: Uint8Array, options: { at: number }): number;
    close(): void | Promise<void>;
  }>;
}

async function folderOf(path: string, create = false) {
  const names = path.split('/');
  const name = names.pop() as string;
  let folder = await navigator.storage.getDirectory();
  for (const part of names) folder = await folder.getDirectoryHandle(part, { create });
  return { folder, name };
}

async function open(path: string) {
  const { folder, name } = await folderOf(path);
  return (await folder.getFileHandle(name)).getFile();
}

async function filesIn(folder: FileSystemDirectoryHandle, path: string): Promise<StoredFile[]> {
  const found: StoredFile[] = [];
  for await (const entry of folder.values()) {
    const entryPath = `${path}/${entry.name}`;
    if (entry.kind === 'directory') found.push(...(await filesIn(entry, entryPath)));
    else found.push({ path: entryPath, size: (await entry.getFile()).size });
  }
  return found;
}

async function run({ operation, path, data }: Request): Promise<unknown> {
  switch (operation) {
    case 'size':
      return (await open(path)).size;
    case 'read':
      return (await open(path)).text();
    case 'write': {
      const { folder, name } = await folderOf(path, true);
      // The new content takes the old one's place only at `close`, so a crash leaves a whole file.
      const file = await (await folder.getFileHandle(name, { create: true })).createWritable();
      await file.write(data);
      return file.close();
    }
    case 'append': {
      const { folder, name } = await folderOf(path);
      const file = await ((await folder.getFileHandle(name)) as WritableHandle).createSyncAccessHandle();
      try {
        const bytes = data as Uint8Array;
        const written = file.write(bytes, { at: await file.getSize() });
        if (written < bytes.length) throw new Error('no space left');
        return;
      } finally {
        await file.close();
      }
    }
    case 'list': {
      const { folder, name } = await folderOf(path);
      return filesIn(await folder.getDirectoryHandle(name), path);
    }
    case 'remove': {
      const { folder, name } = await folderOf(path);
      return folder.removeEntry(name, { recursive: true });
    }
  }
}

const missing = (error: unknown) => error instanceof DOMException && error.name === 'NotFoundError';

async function answer(request: Request) {
  try {
    postMessage({ id: request.id, result: await run(request) });
  } catch (error) {
    if (missing(error) && request.operation !== 'append')
      postMessage({ id: request.id, result: request.operation === 'list' ? [] : undefined });
    else postMessage({ id: request.id, error: String(error) });
  }
}

// Runs one request after the other: a file can't be open twice, and the last write must win.
let last = Promise.resolve();
addEventListener('message', ({ data }: MessageEvent<Request>) => {
  last = last.then(() => answer(data));
});
