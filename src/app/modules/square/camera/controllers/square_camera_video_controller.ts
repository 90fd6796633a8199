import { makeAutoObservable, observableRef, reaction } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { Failure, failureText } from '@/app/core/utils/failure';
import { once } from '@/app/core/utils/once';
import { Camera } from '@/app/core/widgets/camera/camera';
import { toast } from '@/app/core/widgets/toast';
import { printDebug } from '@/app/data/services/logger_service';
import { openPlayer, type Player } from '@/platform/audio_player';
import { clock } from '@/platform/clock';
import { closeFfmpeg, prepareFfmpeg } from '@/platform/ffmpeg';
import { type FilmRecording, recordFilm } from '@/platform/film_recorder';
import { giveLook, giveMusic } from '../develop_film';
import type { Look } from '../film_looks';
import type { FilmMusic } from '../film_music';
import { showBeautySheet } from '../widgets/beauty_sheet';
import { askMusic } from '../widgets/music_select_sheet';
import { showVideoTimerSheet } from '../widgets/video_timer_sheet';
import { MusicLibrary } from './music_library';

export const lengths = [3, 10] as const;
type Length = (typeof lengths)[number];

/** A film that was taken: with its look, and with its music, too. */
export interface Take {
  seconds: number;
  looked: File;
  film: File;
}

/**
 * Films a short moment, with a look and music of the resident's choice. It ends by itself, or when they say so; then they
 * see it, and can still change the music.
 */
export class SquareCameraVideoController implements Controller {
  readonly camera = new Camera('back', true, { refused: '请允许摄像头权限以显示实时画面' });
  /** In seconds. */
  length: Length = 3;
  /** Seconds to go. */
  left: number = this.length;
  look: Look = { template: 0, beauty: 0, strength: 0.5 };
  music?: FilmMusic = undefined;
  take?: Take = undefined;
  isChoosingMusic = false;
  /** While the film gets its look and music: how far that is, from 0 to 1. */
  developed?: number = undefined;
  private recording?: FilmRecording = undefined;
  private readonly library = new MusicLibrary();
  #player?: Player = undefined;
  #stop = () => {};

  constructor(private readonly entry: Entry<'/square/camera/video'>) {
    makeAutoObservable<this, 'recording'>(
      this,
      { recording: observableRef, look: observableRef, music: observableRef, take: observableRef },
      { autoBind: true },
    );
  }

  /** The music is heard whenever something is seen, and begins anew with the film. */
  onInit() {
    this.#stop = reaction(
      () => ({ music: this.isSeeing ? this.music : undefined, isRecording: this.isRecording }),
      ({ music }) => this.play(music),
    );
  }

  onClose() {
    this.#stop();
    this.#player?.pause();
    this.recording?.stop();
    closeFfmpeg();
  }

  private get isSeeing() {
    return this.camera.isOn && this.camera.live !== undefined && !this.isChoosingMusic;
  }

  private play(music: FilmMusic | undefined) {
    this.#player?.pause();
    const player = music && openPlayer(music.address, () => player?.play());
    this.#player = player;
    player?.play().catch((error) => printDebug(`背景音乐播放失败: ${failureText(error)}`));
  }

  /** Tabs: 0 recommended, 1 hot, 2 what the resident keeps. */
  showMusicSelectSheet = once(async (tab?: number) => {
    if (this.isRecording) return;
    if (tab !== undefined) this.library.switchMusicTab(tab);
    this.isChoosingMusic = true;
    const choice = await askMusic(this.library, this.music?.piece);
    this.isChoosingMusic = false;
    if (!choice) return;
    this.music = choice.music;
    if (this.take) await this.mix(this.take);
    else if (choice.music) prepareFfmpeg().catch(() => undefined);
  });

  setTimer() {
    if (!this.isRecording) showVideoTimerSheet(this);
  }

  showBeautySheet() {
    if (!this.isRecording) showBeautySheet(this);
  }

  setLook(change: Partial<Look>) {
    // While the resident films, there is time for it.
    prepareFfmpeg().catch(() => undefined);
    this.look = { ...this.look, ...change };
  }

  get isRecording() {
    return this.recording !== undefined;
  }

  selectDuration(length: Length) {
    if (this.isRecording) return;
    this.length = length;
    this.left = length;
  }

  cameraChange() {
    if (!this.isRecording) this.camera.switchLens();
  }

  /** The same button begins and ends it, and asks for the camera first where the phone has refused it. */
  async clickRecord() {
    if (this.recording) return this.recording.stop();
    if (this.camera.trouble) await this.camera.retry();
    if (!this.camera.trouble) await this.startRecording();
  }

  private startRecording = once(async () => {
    const { live } = this.camera;
    if (!live) throw new Failure('相机未准备好');
    this.recording = recordFilm(live.stream);
    const start = clock.now();
    const endCountdown = clock.every(1000, this.tick);
    const raw = await this.recording.film.finally(endCountdown);
    const seconds = (clock.now() - start) / 1000;
    this.rest();
    if (!this.entry.isOpen) return;
    try {
      if (raw.size === 0) throw new Failure('视频生成失败');
      const looked = await giveLook(raw, this.look, this.work(seconds));
      await this.mix({ seconds, looked, film: looked });
    } finally {
      this.camera.isOn = this.take === undefined;
    }
  });

  private work = (seconds: number) => ({ seconds, onProgress: this.showDeveloped, onLoss: this.tellLoss });

  /** Always from the film without music, so that one choice takes the place of the last. */
  private async mix(take: Take) {
    if (!this.entry.isOpen) return;
    const film = await giveMusic(take.looked, this.music, this.work(take.seconds));
    this.showDeveloped(undefined);
    // What has failed isn't heard, so it isn't named either.
    if (film === take.looked) this.music = undefined;
    this.take = { ...take, film };
  }

  /** Somebody let go at once, or the phone has recorded nothing that it can play. */
  giveUp() {
    toast('没有录到画面，请重新录制');
    this.backFromPreview();
  }

  /** Back to the camera, with everything as it was chosen. */
  backFromPreview() {
    if (this.developed !== undefined) return;
    this.take = undefined;
    this.camera.isOn = true;
  }

  publishVideo() {
    if (this.take) nav.push('/square/release/video', { film: this.take.film });
  }

  private tellLoss(reason: string) {
    if (this.entry.isOpen) toast(reason);
  }

  private tick() {
    this.left -= 1;
    if (this.left <= 0) this.recording?.stop();
  }

  private rest() {
    this.recording = undefined;
    this.left = this.length;
    this.camera.isOn = false;
  }

  private showDeveloped(part: number | undefined) {
    this.developed = part;
  }
}
