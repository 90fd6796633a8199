import { makeAutoObservable, observableRef } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { Failure } from '@/app/core/utils/failure';
import { once } from '@/app/core/utils/once';
import { Camera } from '@/app/core/widgets/camera/camera';
import { clock } from '@/platform/clock';
import { type FilmRecording, recordFilm } from '@/platform/film_recorder';

export const lengths = [3, 10] as const;
type Length = (typeof lengths)[number];

/** Films a short moment. It ends by itself, or when the resident says so. */
export class SquareCameraVideoController implements Controller {
  readonly camera = new Camera('back', true);
  /** In seconds. */
  length: Length = 3;
  /** Seconds to go. */
  left: number = this.length;
  private recording?: FilmRecording = undefined;

  constructor(private readonly entry: Entry<'/square/camera/video'>) {
    makeAutoObservable<this, 'entry' | 'recording'>(
      this,
      { camera: false, entry: false, recording: observableRef },
      { autoBind: true },
    );
  }

  get isRecording() {
    return this.recording !== undefined;
  }

  setLength(length: Length) {
    if (this.isRecording) return;
    this.length = length;
    this.left = length;
  }

  switchLens() {
    if (!this.isRecording) this.camera.switchLens();
  }

  /** The same button begins and ends it. */
  press() {
    if (this.recording) this.recording.stop();
    else this.record();
  }

  private record = once(async () => {
    const { live } = this.camera;
    if (!live) throw new Failure('相机未准备好');
    this.recording = recordFilm(live.stream);
    const endCountdown = clock.every(1000, this.tick);
    const film = await this.recording.film.finally(endCountdown);
    this.reset();
    if (this.entry.isOpen && film.size > 0) await nav.push('/album/video', { film });
  });

  private tick() {
    this.left -= 1;
    if (this.left <= 0) this.recording?.stop();
  }

  private reset() {
    this.recording = undefined;
    this.left = this.length;
  }

  onClose() {
    this.recording?.stop();
  }
}
