import { makeAutoObservable } from 'mobx';
import { once } from '@/app/core/utils/once';
import type { MusicModel } from '@/app/data/models/music_model';
import { openPlayer, type Player } from '@/platform/audio_player';
import { clock } from '@/platform/clock';
import { prepareFfmpeg } from '@/platform/ffmpeg';
import { cutMusic } from '../film_music';

/** Length of the first selection in seconds; no film of the camera is longer. */
const usual = 15;

/** Cuts a part out of a piece of music. The selected part plays in a loop while the resident adjusts it. */
export class MusicCut {
  start = 0;
  end: number;
  readonly #player: Player;
  #cancel = () => {};

  constructor(readonly piece: MusicModel) {
    this.end = Math.min(piece.seconds, usual);
    this.#player = openPlayer(piece.link, () => {});
    makeAutoObservable(this, { piece: false }, { autoBind: true });
    prepareFfmpeg().catch(() => undefined);
  }

  /** At least one second stays selected. */
  changeMusicCutStart(second: number) {
    this.start = Math.min(second, this.end - 1);
    this.playSoon();
  }

  changeMusicCutEnd(second: number) {
    this.end = Math.max(second, this.start + 1);
    this.playSoon();
  }

  /** Plays the new selection once the resident has stopped moving its edge. */
  private playSoon() {
    this.stop();
    this.#cancel = clock.after(200, this.play);
  }

  play() {
    const begin = () => this.#player.play(this.start).catch(() => undefined);
    begin();
    this.#cancel = clock.every((this.end - this.start) * 1000, begin);
  }

  stop() {
    this.#cancel();
    this.#player.pause();
  }

  confirmMusicCut = once(() => cutMusic(this.piece, this.start, this.end));
}
