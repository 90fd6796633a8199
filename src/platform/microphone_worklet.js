/** Runs on the audio thread: converts samples to 16 bits and posts them in frames of equal size. */
class Recorder extends AudioWorkletProcessor {
  constructor({ processorOptions }) {
    super();
    this.samples = processorOptions.frameBytes / 2;
    this.begin();
    this.port.onmessage = () => {
      // The last frame is filled up with silence.
      if (this.length > 0) this.send();
      this.port.postMessage('ended');
      this.hasEnded = true;
    };
  }

  begin() {
    this.frame = new Int16Array(this.samples);
    this.length = 0;
  }

  send() {
    this.port.postMessage(this.frame.buffer, [this.frame.buffer]);
    this.begin();
  }

  process([[channel] = []]) {
    for (const sample of channel ?? []) {
      this.frame[this.length++] = Math.max(-1, Math.min(1, sample)) * 0x7fff;
      if (this.length === this.samples) this.send();
    }
    return !this.hasEnded;
  }
}

registerProcessor('recorder', Recorder);
