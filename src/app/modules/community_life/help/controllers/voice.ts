import { makeAutoObservable } from 'mobx';
import { toast } from '@/app/core/widgets/toast';
import { openPlayer, type Player } from '@/platform/audio_player';

/** Plays a recorded message, and stops it. */
export class Voice {
  isPlaying = false;
  #player?: Player;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  async toggle(address: string) {
    if (this.isPlaying) return this.stop();
    this.#player ??= openPlayer(address, this.stop);
    this.isPlaying = true;
    try {
      await this.#player.play();
    } catch {
      // `play` also rejects when `stop` interrupts it before the sound has started.
      if (!this.isPlaying) return;
      this.stop();
      this.#player = undefined;
      toast('语音播放失败');
    }
  }

  stop() {
    this.#player?.pause();
    this.isPlaying = false;
  }
}
