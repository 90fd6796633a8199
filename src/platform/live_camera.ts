import type { Lens } from './file_picker';

/** What one of the phone's lenses sees, until it is closed. */
export interface LiveCamera {
  stream: MediaStream;
  /** Turns the lens's lamp on and off; undefined where there is none. */
  light?: (isOn: boolean) => Promise<void>;
  /** How the phone's other lens is opened; undefined where there is none. */
  other(): Promise<OtherLens | undefined>;
  /** Told when the phone takes the lens away, as for a call. */
  onLost(listener: () => void): void;
  close(): void;
}

interface OtherLens {
  /** Only of lenses that don't say which way they look. */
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

/** The lenses and microphones that these constraints ask for; fails with `CameraFailure`. */
export async function openMedia(constraints: MediaStreamConstraints): Promise<MediaStream> {
  if (!navigator.mediaDevices) throw new CameraFailure('missing');
  return navigator.mediaDevices.getUserMedia(constraints).catch((error: DOMException) => {
    throw new CameraFailure(reasons[error.name] ?? 'busy');
  });
}

/** The next one in the phone's list. */
async function otherThan(track?: MediaStreamTrack): Promise<OtherLens | undefined> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  const lenses = devices.filter(({ kind }) => kind === 'videoinput').map(({ deviceId }) => deviceId);
  if (lenses.length < 2) return undefined;
  const { facingMode, deviceId = '' } = track?.getSettings() ?? {};
  return facingMode ? {} : { deviceId: lenses[(lenses.indexOf(deviceId) + 1) % lenses.length] };
}

/** A phone with a single lens opens that one. Films need the microphone, too. */
export async function openCamera(lens: Lens, hasSound = false, deviceId?: string): Promise<LiveCamera> {
  // Photos want every point; films have to be sent.
  const size = hasSound
    ? { width: { ideal: 1280 }, height: { ideal: 720 } }
    : { width: { ideal: 1920 }, height: { ideal: 1080 } };
  const which = deviceId
    ? { deviceId: { exact: deviceId } }
    : { facingMode: lens === 'front' ? 'user' : 'environment' };
  const stream = await openMedia({ video: { ...which, ...size }, audio: hasSound });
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
