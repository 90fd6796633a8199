import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { test } from 'vitest';

// Vite finds imports without ".ts", Node doesn't.
test('Node alone can load the server, as `npm start` does', async () => {
  await promisify(execFile)(process.execPath, ['--eval', "import('./server/stand_in.ts')"]);
});
