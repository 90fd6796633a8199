const rate = 8000;

/** A soft run of three notes as a WAV file in base64: the one sound the assistant can make by itself. */
export function jingle(): string {
  const notes = [523.25, 659.25, 783.99];
  const samples = Buffer.alloc(rate);
  for (let i = 0; i < samples.length; i++) {
    const time = i / rate;
    const sound = notes.reduce((sum, pitch, n) => {
      const since = time - n * 0.16;
      return since < 0 ? sum : sum + Math.sin(2 * Math.PI * pitch * since) * Math.exp(-5 * since);
    }, 0);
    samples[i] = 128 + Math.round(sound * 34);
  }
  const header = Buffer.alloc(44);
  header.write('RIFF');
  header.writeUInt32LE(36 + samples.length, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(rate, 28);
  header.writeUInt16LE(1, 32);
  header.writeUInt16LE(8, 34);
  header.write('data', 36);
  header.writeUInt32LE(samples.length, 40);
  return Buffer.concat([header, samples]).toString('base64');
}
