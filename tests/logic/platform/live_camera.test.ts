import { expect, test, vi } from 'vitest';
import { openCamera } from '@/platform/live_camera';

test('of several back cameras, only the main one stays open', async () => {
  const camera = (deviceId: string) => ({
    kind: 'videoinput',
    deviceId,
    label: `camera2 ${deviceId}, facing back`,
    stop: vi.fn(),
  });
  const [telephoto, main] = [camera('2'), camera('0')];
  const getUserMedia = async ({ video }: { video: { deviceId?: { exact: string } } }) => {
    const tracks = [video.deviceId?.exact === '0' ? main : telephoto];
    return { getTracks: () => tracks, getVideoTracks: () => tracks };
  };
  const enumerateDevices = async () => [telephoto, main];
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia, enumerateDevices } });
  expect((await openCamera('back')).stream.getTracks()).toEqual([main]);
  expect([telephoto, main].map(({ stop }) => stop.mock.calls.length)).toEqual([1, 0]);
});
