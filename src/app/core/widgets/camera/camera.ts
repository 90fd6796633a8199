import { makeAutoObservable, observableRef } from 'mobx';
import { CameraUtils } from '@/app/core/utils/camera_utils';
import { Failure } from '@/app/core/utils/failure';
import { once } from '@/app/core/utils/once';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { clock } from '@/platform/clock';
import type { Lens } from '@/platform/file_picker';
import { CameraFailure, type LiveCamera, openCamera } from '@/platform/live_camera';
import { permissions } from '@/platform/permissions';
import { requestVideoOrOpenSettings, showVideoPermissionDialog } from './video_permission';

const usual = {
  refused: '未获得相机权限',
  /** For films: only the microphone is refused. */
  soundRefused: '未获得麦克风权限',
  missing: '没有可用的相机',
  busy: '相机暂时不可用',
  /** Asked in a dialog before the phone's settings open. If empty, they open without a question. */
  settings: '',
};

/**
 * The camera of a page. `CameraView` shows its picture, and opens the lens only while the page is visible.
 *
 *   camera = new Camera();
 *   shoot = once(async () => { this.photo = await this.camera.takePhoto(); });
 */
export class Camera {
  /** Set it to false to close the lens for a while, such as while a result is shown. */
  isOn = true;
  lens: Lens;
  live?: LiveCamera = undefined;
  /** The message for the resident when the camera can't be used; empty otherwise. */
  error = '';
  isLit = false;
  /** The element that plays the live picture, set by `CameraView`. */
  video: HTMLVideoElement | null = null;
  #deviceId?: string;
  #turn = 0;
  #last: Promise<void> = Promise.resolve();

  constructor(
    lens: Lens = 'back',
    /** For films. Asks for the microphone as well. */
    private hasSound = false,
    /** A page's own texts in place of the `usual` ones. */
    private readonly words: Partial<typeof usual> = {},
  ) {
    this.lens = lens;
    makeAutoObservable<this, 'hasSound' | 'words'>(
      this,
      { live: observableRef, video: false, hasSound: false, words: false },
      { autoBind: true },
    );
  }

  get hasLight() {
    return this.live?.light !== undefined;
  }

  switchLens = once(async () => {
    const other = await this.live?.other();
    if (!other) return;
    this.#deviceId = other.deviceId;
    this.lens = this.lens === 'back' ? 'front' : 'back';
  });

  switchLight = once(async () => {
    const isLit = !this.isLit;
    await this.live?.light?.(isLit);
    this.isLit = isLit;
  });

  /** Returns the current frame as a JPEG, ready for upload. */
  async takePhoto(): Promise<File> {
    const { video } = this;
    if (!this.live || !video?.videoWidth) throw new Failure('相机未准备好');
    const canvas = document.createElement('canvas');
    canvas.width = video.videoWidth;
    canvas.height = video.videoHeight;
    canvas.getContext('2d')?.drawImage(video, 0, 0);
    const photo = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.9));
    if (!photo) throw new Failure('拍照失败，请稍后重试');
    return new File([photo], `photo_${clock.now()}.jpg`, { type: 'image/jpeg' });
  }

  /** For the button below `error`: asks for the permission, and opens the phone's settings if it isn't granted. */
  retry = once(async () => {
    if (this.hasSound) return (await requestVideoOrOpenSettings()) ? this.open() : undefined;
    if (await CameraUtils.requestCameraPermission({ respectCooldown: false })) return this.open();
    const { settings: message } = this.words;
    const title = '需要相机权限';
    if (!message || (await askConfirm({ title, message, confirmText: '前往设置', cancelText: '稍后' })))
      await permissions.openSettings();
  });

  /** Waits for earlier calls, since phones open only one camera at a time. Never rejects: a failure sets `error`. */
  open(): Promise<void> {
    const turn = ++this.#turn;
    this.error = '';
    this.#last = this.#last.then(async () => {
      if (turn !== this.#turn) return;
      try {
        if (this.hasSound && !(await showVideoPermissionDialog()))
          return this.fail(turn, (await CameraUtils.checkCameraPermission()) ? 'soundRefused' : 'refused');
        const live = await openCamera(this.lens, this.hasSound, this.#deviceId);
        if (turn !== this.#turn) return live.close();
        live.onLost(() => this.fail(turn, 'busy'));
        this.live = live;
      } catch (error) {
        this.fail(turn, error instanceof CameraFailure ? error.reason : 'busy');
      }
    });
    return this.#last;
  }

  close() {
    this.#turn += 1;
    this.live?.close();
    this.live = undefined;
    this.isLit = false;
  }

  private fail(turn: number, reason: CameraFailure['reason'] | 'soundRefused') {
    if (turn !== this.#turn) return;
    this.close();
    this.error = this.words[reason] ?? usual[reason];
  }
}
