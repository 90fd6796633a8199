import { expect, test, vi } from 'vitest';
import { permissions } from '@/platform/permissions';

test.each([
  ['NotAllowedError', 'denied'],
  ['NotReadableError', 'granted'],
])('a camera that fails with %s counts as %s', async (name, answer) => {
  const getUserMedia = () => Promise.reject(new DOMException('', name));
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
  expect(await permissions.request('camera')).toBe(answer);
});
