/** Samples of one channel, 8 or 16 bits each, as a WAV file. */
export function wav(samples: Uint8Array | Int16Array, rate: number): Buffer {
  const bytes = samples.BYTES_PER_ELEMENT;
  const header = Buffer.alloc(44);
  header.write('RIFF');
  header.writeUInt32LE(36 + samples.byteLength, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(rate * bytes, 28);
  header.writeUInt16LE(bytes, 32);
  header.writeUInt16LE(8 * bytes, 34);
  header.write('data', 36);
  header.writeUInt32LE(samples.byteLength, 40);
  return Buffer.concat([header, Buffer.from(samples.buffer)]);
}

/** Three soft notes as a WAV file in base64. They stand for the assistant's voice, which this server can't produce. */
export function jingle(): string {
  const rate = 8000;
  const notes = [523.25, 659.25, 783.99];
  const samples = Uint8Array.from({ length: rate }, (_, i) => {
    const sound = notes.reduce((sum, pitch, n) => {
      const since = i / rate - n * 0.16;
      return since < 0 ? sum : sum + Math.sin(2 * Math.PI * pitch * since) * Math.exp(-5 * since);
    }, 0);
    return 128 + Math.round(sound * 34);
  });
  return wav(samples, rate).toString('base64');
}
