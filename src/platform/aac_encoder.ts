import type { canEncodeAudio } from 'mediabunny';

/** Loads an AAC encoder for `mediabunny` if the phone has none for this format. */
export async function ensureAacEncoder(format?: Parameters<typeof canEncodeAudio>[1]) {
  const { canEncodeAudio } = await import('mediabunny');
  if (await canEncodeAudio('aac', format)) return;
  const { registerAacEncoder } = await import('@mediabunny/aac-encoder');
  registerAacEncoder();
}
