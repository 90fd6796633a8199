import { ensureAacEncoder } from './aac_encoder';
import { clock } from './clock';

/** The format that every phone plays, iPhones included. */
const aac = 'audio/mp4;codecs=mp4a.40.2';

export interface VoiceRecording {
  /** Closes the microphone. Resolves with the recording, in a format that other phones may not play. */
  stop(): Promise<Blob>;
}

/** Starts to record. Rejects if the microphone is missing or refused. */
export async function recordVoice(): Promise<VoiceRecording> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const close = () => {
    for (const track of stream.getTracks()) track.stop();
  };
  try {
    const mimeType = MediaRecorder.isTypeSupported(aac) ? aac : undefined;
    const recorder = new MediaRecorder(stream, { mimeType, audioBitsPerSecond: 64_000 });
    const parts: Blob[] = [];
    recorder.ondataavailable = ({ data }) => parts.push(data);
    const ended = new Promise<Blob>((resolve) => {
      recorder.onstop = () => {
        close();
        // Some browsers leave the codec out of `recorder.mimeType`.
        resolve(new Blob(parts, { type: mimeType ?? recorder.mimeType }));
      };
    });
    recorder.start();
    return {
      stop() {
        if (recorder.state !== 'inactive') recorder.stop();
        return ended;
      },
    };
  } catch (error) {
    close();
    throw error;
  }
}

/** Converts a recording to an ".m4a" file that every phone plays. */
export async function toVoiceFile(recording: Blob): Promise<File> {
  const sound = recording.type === aac ? recording : await encode(recording).catch(() => convert(recording));
  return new File([sound as BlobPart], `im_voice_${clock.now()}.m4a`, { type: 'audio/mp4' });
}

async function encode(recording: Blob): Promise<ArrayBuffer> {
  const { AudioBufferSource, BufferTarget, Mp4OutputFormat, Output } = await import('mediabunny');
  const context = new OfflineAudioContext(1, 1, 44_100);
  const sound = await context.decodeAudioData(await recording.arrayBuffer());
  const format = { numberOfChannels: sound.numberOfChannels, sampleRate: sound.sampleRate, bitrate: 64_000 };
  await ensureAacEncoder(format);
  const target = new BufferTarget();
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target });
  const track = new AudioBufferSource({ codec: 'aac', bitrate: format.bitrate });
  output.addAudioTrack(track);
  await output.start();
  await track.add(sound);
  await output.finalize();
  return target.buffer as ArrayBuffer;
}

/** Slower, but also works before Chromium 91, which can't run the encoder. */
async function convert(recording: Blob): Promise<Uint8Array> {
  const { runFfmpeg } = await import('./ffmpeg');
  const args = ['-i', 'recording', '-c:a', 'aac', '-b:a', '64k', '-movflags', '+faststart'];
  return runFfmpeg({ files: { recording }, args, output: 'voice.m4a' });
}
