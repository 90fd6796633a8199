import type { InputVideoTrack } from 'mediabunny';
import { ensureAacEncoder } from './aac_encoder';
import { clock } from './clock';
import { keepAwakeDuring } from './keep_awake';

/** Names of the metadata in which phones store where a film was recorded. */
const places = /^(©xyz|loci)$|location/;

/**
 * Converts a film to what every phone plays, an MP4 with H.264 and AAC, and removes the place where it was recorded.
 * Tracks that already have the right codec are copied, which is fast; others are encoded anew. Resolves with undefined
 * if this phone can't convert the film.
 */
export async function toPlayableFilm(
  film: File,
  onProgress?: (part: number) => void,
): Promise<File | undefined> {
  const { ALL_FORMATS, BlobSource, BufferTarget, Conversion, Input, MP4, Mp4OutputFormat, Output } =
    await import('mediabunny');
  const input = new Input({ formats: ALL_FORMATS, source: new BlobSource(film) });
  try {
    const [video, sound] = await Promise.all([input.getPrimaryVideoTrack(), input.getPrimaryAudioTrack()]);
    // The codec of a film from an old phone can be unknown, which is null.
    const hasAvc = !video || (await video.getCodec()) === 'avc';
    const hasAac = !sound || (await sound.getCodec()) === 'aac';
    const { raw = {} } = await input.getMetadataTags();
    const tellsPlace = Object.keys(raw).some((name) => places.test(name));
    // A film that the web view has recorded begins with a wrong length, which other players may trust.
    const told = (await input.getDurationFromMetadata()) ?? 0;
    const isRecording = Math.abs(told - (await input.computeDuration())) > 1;
    if ((await input.getFormat()) === MP4 && hasAvc && hasAac && !tellsPlace && !isRecording) return film;
    if (!hasAac) await ensureAacEncoder();
    const target = new BufferTarget();
    const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target });
    const conversion = await Conversion.init({
      input,
      output,
      tracks: 'primary',
      tags: {},
      showWarnings: false,
      video: { codec: 'avc', ...(video && !hasAvc && (await ordinaryPicture(video))) },
      audio: { codec: 'aac' },
    });
    // A track that can't be converted would be left out: the film would lose its picture or its sound.
    if (!conversion.isValid || conversion.discardedTracks.length > 0) return undefined;
    if (onProgress) conversion.onProgress = onProgress;
    await keepAwakeDuring(conversion.execute());
    return new File([target.buffer as ArrayBuffer], `film_${clock.now()}.mp4`, { type: 'video/mp4' });
  } catch {
    return undefined;
  } finally {
    input.dispose();
  }
}

/** In pixels. Cheap phones can't play 4K. */
const longestSide = 1920;

/** How the picture is encoded anew, so that cheap phones can play it and show its colours. */
async function ordinaryPicture(video: InputVideoTrack) {
  const [width, height] = [await video.getDisplayWidth(), await video.getDisplayHeight()];
  const scale = Math.min(1, longestSide / Math.max(width, height));
  // Encoders keep HDR, which older web views show pale. A crop, even of nothing, redraws each image in ordinary colours.
  const crop = (await video.hasHighDynamicRange()) && { crop: { left: 0, top: 0, width, height } };
  return { width: Math.round(width * scale), ...crop };
}

export async function filmFacts(film: Blob): Promise<{ seconds: number; hasSound: boolean }> {
  const { ALL_FORMATS, BlobSource, Input } = await import('mediabunny');
  const input = new Input({ formats: ALL_FORMATS, source: new BlobSource(film) });
  try {
    const sound = await input.getPrimaryAudioTrack();
    return { seconds: await input.computeDuration(), hasSound: sound !== null };
  } finally {
    input.dispose();
  }
}
