import type { Lens } from './file_picker';

/** One of the phone's cameras, open until `close` is called. */
export interface LiveCamera {
  stream: MediaStream;
  /** Turns the camera's light on and off; undefined if it has none. */
  light?: (isOn: boolean) => Promise<void>;
  /** Finds the camera that the resident can switch to; undefined if the phone has only one. */
  other(): Promise<OtherLens | undefined>;
  /** Calls `listener` when the phone takes the camera away, for example for a call. */
  onLost(listener: () => void): void;
  close(): void;
}

interface OtherLens {
  /** Only set if the cameras don't say which way they face. Otherwise the other `Lens` is enough to open it. */
  deviceId?: string;
}

export class CameraFailure extends Error {
  constructor(readonly reason: 'refused' | 'missing' | 'busy') {
    super(`camera: ${reason}`);
  }
}

const reasons: Record<string, CameraFailure['reason']> = {
  NotAllowedError: 'refused',
  SecurityError: 'refused',
  NotFoundError: 'missing',
};

/** `getUserMedia`, but rejects with a `CameraFailure`. */
export async function openMedia(constraints: MediaStreamConstraints): Promise<MediaStream> {
  if (!navigator.mediaDevices) throw new CameraFailure('missing');
  return navigator.mediaDevices.getUserMedia(constraints).catch((error: DOMException) => {
    throw new CameraFailure(reasons[error.name] ?? 'busy');
  });
}

async function listLenses(): Promise<string[]> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  return devices.filter(({ kind }) => kind === 'videoinput').map(({ deviceId }) => deviceId);
}

/**
 * Opens a camera. If there are several back cameras, Android's web view opens one with a higher number, such as a
 * telephoto lens. This opens number 0 instead, the main one. It is always the last in the list.
 */
export async function openLens(video: MediaTrackConstraints, audio = false): Promise<MediaStream> {
  const stream = await openMedia({ video, audio });
  if (!/^camera2? [1-9]\d*, facing back/.test(stream.getVideoTracks()[0]?.label ?? '')) return stream;
  const main = { ...video, deviceId: { exact: (await listLenses()).at(-1) } };
  for (const track of stream.getTracks()) track.stop();
  return openMedia({ video: main, audio }).catch(() => openMedia({ video, audio }));
}

/** The next camera in the phone's list. */
async function otherThan(track?: MediaStreamTrack): Promise<OtherLens | undefined> {
  const lenses = await listLenses();
  if (lenses.length < 2) return undefined;
  const { facingMode, deviceId = '' } = track?.getSettings() ?? {};
  return facingMode ? {} : { deviceId: lenses[(lenses.indexOf(deviceId) + 1) % lenses.length] };
}

/** Opens the front or back camera, or the only one. `hasSound` opens the microphone as well, for films. */
export async function openCamera(lens: Lens, hasSound = false, deviceId?: string): Promise<LiveCamera> {
  // Films get a lower resolution than photos, because they have to be uploaded.
  const size = hasSound
    ? { width: { ideal: 1280 }, height: { ideal: 720 } }
    : { width: { ideal: 1920 }, height: { ideal: 1080 } };
  const which = deviceId
    ? { deviceId: { exact: deviceId } }
    : { facingMode: lens === 'front' ? 'user' : 'environment' };
  const stream = await openLens({ ...which, ...size }, hasSound);
  const [track] = stream.getVideoTracks();
  const abilities: MediaTrackCapabilities & { torch?: boolean } = track?.getCapabilities?.() ?? {};
  const light = (isOn: boolean) =>
    track?.applyConstraints({ advanced: [{ torch: isOn } as MediaTrackConstraintSet] }) ?? Promise.resolve();
  return {
    stream,
    light: abilities.torch ? light : undefined,
    other: () => otherThan(track),
    onLost: (listener) => track?.addEventListener('ended', listener),
    close() {
      for (const one of stream.getTracks()) one.stop();
    },
  };
}
