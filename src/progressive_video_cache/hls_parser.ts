interface HlsPlaylist {
  url: string;
  /** False if its segments can't play on their own: encrypted ones, parts of a larger file, or video without sound. */
  isPlain: boolean;
}

export interface HlsMasterPlaylist extends HlsPlaylist {
  /** The highest bandwidth first. */
  variants: HlsVariant[];
}

export interface HlsVariant {
  url: string;
  bandwidth: number;
}

export interface HlsMediaPlaylist extends HlsPlaylist {
  segments: HlsSegment[];
  /** Seconds. */
  targetDuration: number;
  mediaSequence: number;
  isLive: boolean;
}

export interface HlsSegment {
  url: string;
  /** Seconds. */
  duration: number;
  sequence: number;
}

export const isHlsUrl = (url: string) => /\.m3u8($|\?)/i.test(url);

export function parse(text: string, url: string): HlsMasterPlaylist | HlsMediaPlaylist {
  if (!text.startsWith('#EXTM3U')) throw new Error('Invalid M3U8: missing #EXTM3U header');
  const lines = text.split(/\r\n|\n|\r/).map((line) => line.trim());
  const isMaster = lines.some((line) => line.startsWith('#EXT-X-STREAM-INF'));
  return isMaster ? parseMasterPlaylist(lines, url) : parseMediaPlaylist(lines, url);
}

function parseMasterPlaylist(lines: string[], url: string): HlsMasterPlaylist {
  const variants: HlsVariant[] = [];
  let isPlain = true;
  for (const [index, line] of lines.entries()) {
    const [tag, value] = split(line);
    if (tag === '#EXT-X-MEDIA') {
      const { TYPE, URI } = parseAttributes(value);
      if (TYPE === 'AUDIO' && URI) isPlain = false;
    }
    const address = tag === '#EXT-X-STREAM-INF' && addressBehind(lines, index, url);
    if (address) variants.push({ url: address, bandwidth: toNumber(parseAttributes(value).BANDWIDTH) });
  }
  return { url, isPlain, variants: variants.sort((a, b) => b.bandwidth - a.bandwidth) };
}

function parseMediaPlaylist(lines: string[], url: string): HlsMediaPlaylist {
  const playlist: HlsMediaPlaylist = {
    url,
    isPlain: true,
    segments: [],
    targetDuration: 0,
    mediaSequence: 0,
    isLive: true,
  };
  for (const [index, line] of lines.entries()) {
    const [tag, value] = split(line);
    switch (tag) {
      case '#EXT-X-TARGETDURATION':
        playlist.targetDuration = toNumber(value, playlist.targetDuration);
        break;
      case '#EXT-X-MEDIA-SEQUENCE':
        playlist.mediaSequence = toNumber(value, playlist.mediaSequence);
        break;
      case '#EXT-X-ENDLIST':
        playlist.isLive = false;
        break;
      case '#EXT-X-KEY':
        if (parseAttributes(value).METHOD !== 'NONE') playlist.isPlain = false;
        break;
      case '#EXT-X-MAP':
      case '#EXT-X-BYTERANGE':
      case '#EXT-X-DISCONTINUITY':
        playlist.isPlain = false;
        break;
      case '#EXTINF': {
        const address = addressBehind(lines, index, url);
        const sequence = playlist.mediaSequence + playlist.segments.length;
        const duration = toNumber(value.split(',')[0]);
        if (address) playlist.segments.push({ url: address, duration, sequence });
      }
    }
  }
  return playlist;
}

/** "#EXTINF:9.009,title" as ["#EXTINF", "9.009,title"]. */
function split(line: string): [tag: string, value: string] {
  const colon = line.startsWith('#') ? line.indexOf(':') : -1;
  return colon < 0 ? [line, ''] : [line.slice(0, colon), line.slice(colon + 1)];
}

function addressBehind(lines: string[], index: number, url: string) {
  let next = index + 1;
  while (lines[next] === '' || lines[next]?.startsWith('#')) next++;
  const reference = lines[next];
  return reference && new URL(reference, url).href;
}

function parseAttributes(text: string): Record<string, string | undefined> {
  // A name must follow a comma or the start: without that, one long word in a playlist would block the app for minutes.
  const attributes = text.matchAll(/(?:^|,)\s*([A-Z0-9-]+)=(?:"([^"]*)"|([^,]*))/g);
  return Object.fromEntries([...attributes].map(([, name, quoted, plain]) => [name, quoted ?? plain]));
}

function toNumber(text: string | undefined, otherwise = 0) {
  const number = Number.parseFloat(text ?? '');
  return Number.isNaN(number) ? otherwise : number;
}
