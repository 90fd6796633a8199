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
import { addLook, addMusic } from '../develop_film';
import type { Look } from '../film_looks';
import type { FilmMusic } from '../film_music';
import { showBeautySheet } from '../widgets/beauty_sheet';
import { askMusic } from '../widgets/music_select_sheet';
import { showVideoTimerSheet } from '../widgets/video_timer_sheet';
import { MusicLibrary } from './music_library';

export const lengths = [3, 10] as const;
type Length = (typeof lengths)[number];

/** A recorded film: `withLook` has the chosen look, `film` also has the `music`. */
export interface Take {
  seconds: number;
  withLook: File;
  film: File;
  /** Undefined when the chosen music couldn't be added. */
  music?: FilmMusic;
}

/**
 * Records a short film with a look and music of the resident's choice. Recording ends after `length` seconds or at a
 * tap. In the preview that follows, the resident can still change the music.
 */
export class SquareCameraVideoController implements Controller {
  readonly camera = new Camera('back', true, { refused: '请允许摄像头权限以显示实时画面' });
  /** In seconds. */
  length: Length = 3;
  /** Seconds to go. */
  left: number = this.length;
  look: Look = { template: 0, beauty: 0, strength: 0.5 };
  take?: Take = undefined;
  isChoosingMusic = false;
  /** Progress of adding look and music, from 0 to 1; undefined while nothing is being added. */
  effectProgress?: number = undefined;
  private recording?: FilmRecording = undefined;
  private chosenMusic?: FilmMusic = undefined;
  private readonly library = new MusicLibrary();
  #player?: Player = undefined;
  #stop = () => {};
  /** Ends the wait for music that is downloading. */
  #stopWaiting: (reason: Failure) => void = () => {};

  constructor(private readonly entry: Entry<'/square/camera/video'>) {
    makeAutoObservable<this, 'recording' | 'chosenMusic'>(
      this,
      { recording: observableRef, look: observableRef, chosenMusic: observableRef, take: observableRef },
      { autoBind: true },
    );
  }

  /** Plays the music while the live picture is shown. */
  onInit() {
    this.#stop = reaction(() => (this.isSeeing ? this.music : undefined), this.play);
  }

  onClose() {
    this.#stop();
    this.#player?.pause();
    this.recording?.stop();
    closeFfmpeg();
  }

  /** What the preview's film has, or what the next film will have. */
  get music(): FilmMusic | undefined {
    return this.take ? this.take.music : this.chosenMusic;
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

  /** Opens the music sheet, on this tab if given: 0 recommended, 1 popular, 2 favourites. */
  showMusicSelectSheet = once(async (tab?: number) => {
    if (this.isRecording) return;
    if (tab !== undefined) this.library.switchMusicTab(tab);
    this.isChoosingMusic = true;
    const choice = await askMusic(this.library, this.music?.piece);
    this.isChoosingMusic = false;
    if (!choice) return;
    this.chosenMusic = choice.music;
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
    // FFmpeg loads while the resident is filming; the look needs it afterwards.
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

  /** Starts or stops the recording. If the camera isn't available, asks for permission again first. */
  async clickRecord() {
    if (this.recording) return this.recording.stop();
    if (this.camera.error) await this.camera.retry();
    if (!this.camera.error) await this.startRecording();
  }

  private startRecording = once(async () => {
    const { live } = this.camera;
    if (!live) throw new Failure('相机未准备好');
    // The film gets the music from its beginning, and a dance only fits it if both begin together. But recording doesn't
    // wait for the music, which may have stopped on a bad connection.
    this.#player?.play(0).catch(() => undefined);
    this.recording = recordFilm(live.stream);
    const start = clock.now();
    const endCountdown = clock.every(1000, this.tick);
    const raw = await this.recording.film.finally(endCountdown);
    const seconds = (clock.now() - start) / 1000;
    this.rest();
    if (!this.entry.isOpen) return;
    try {
      if (raw.size === 0) throw new Failure('视频生成失败');
      const withLook = await addLook(raw, this.look, this.work(seconds));
      await this.mix({ seconds, withLook, film: withLook });
    } finally {
      this.camera.isOn = this.take === undefined;
    }
  });

  private work = (seconds: number) => ({ seconds, onProgress: this.showDeveloped, onLoss: this.tellLoss });

  /** Adds the music to `take.withLook`, which has none yet, so that a new choice replaces the last one. */
  private async mix(take: Take) {
    if (!this.entry.isOpen) return;
    const stopped = new Promise<never>((_, stop) => {
      this.#stopWaiting = stop;
    });
    const music = this.chosenMusic;
    const film = await addMusic(take.withLook, music, this.work(take.seconds), stopped);
    this.showDeveloped(undefined);
    // `addMusic` returns the same film when it fails. The page must not name music that isn't in it.
    this.take = { ...take, film, music: film === take.withLook ? undefined : music };
  }

  /** Called when the preview can't play the film: recording was stopped at once, or the phone recorded no picture. */
  giveUp() {
    toast('没有录到画面，请重新录制');
    this.backFromPreview();
  }

  /** Back to the camera, with everything as it was chosen. */
  backFromPreview() {
    // A download can take minutes on a bad connection.
    if (this.effectProgress !== undefined) return this.#stopWaiting(new Failure('已取消下载'));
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
    this.effectProgress = part;
  }
}
