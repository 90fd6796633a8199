import { makeAutoObservable } from 'mobx';
import { once } from '@/app/core/utils/once';
import type { MusicModel } from '@/app/data/models/music_model';
import { openPlayer, type Player } from '@/platform/audio_player';
import { clock } from '@/platform/clock';
import { prepareFfmpeg } from '@/platform/ffmpeg';
import { cutMusic } from '../film_music';

/** In seconds: what films are long enough for. */
const usual = 15;

/** Which seconds of a piece are to sound. They are heard over and over while the resident looks for them. */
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
    this.play();
  }

  /** At least one second is left. */
  changeMusicCutStart(second: number) {
    this.start = Math.min(second, this.end - 1);
    this.playSoon();
  }

  changeMusicCutEnd(second: number) {
    this.end = Math.max(second, this.start + 1);
    this.playSoon();
  }

  /** Once the finger rests. */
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
