/** Runs on the sound thread: turns samples into 16-bit ones and hands them over in frames of one size. */
class Recorder extends AudioWorkletProcessor {
  constructor({ processorOptions }) {
    super();
    this.samples = processorOptions.frameBytes / 2;
    this.begin();
    this.port.onmessage = () => {
      // The rest of the last frame stays silent.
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
