import { makeAutoObservable, observableRef } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { AddOnce } from '@/app/core/utils/add_once';
import { AlbumUtils } from '@/app/core/utils/album_utils';
import { CameraUtils } from '@/app/core/utils/camera_utils';
import { Failure } from '@/app/core/utils/failure';
import { once } from '@/app/core/utils/once';
import { Camera } from '@/app/core/widgets/camera/camera';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { toast } from '@/app/core/widgets/toast';
import type { SelfExam } from '@/app/data/models/health/health_self_exam_record';
import { uploadSingleFile } from '@/app/data/providers/file';
import { getSelfExamRecordList, submitSelfExamImage } from '@/app/data/providers/health_devices';
import { TokenService } from '@/app/data/services/token_service';
import { examOf, examWords } from '../exams';

/** Takes a photo of a tongue, a face or an eye, and has the server make a report of it. */
export class HealthSelfExamCaptureController implements Controller {
  readonly exam: SelfExam;
  readonly camera = new Camera('front', false, {
    refused: '未获得相机权限，无法拍摄。你仍可以从相册上传照片。',
    busy: '相机暂时不可用，请点击重试。',
    settings: '拍摄检测照片需要相机权限，请在系统设置中开启后重试。',
  });
  autoDetectEnabled = true;
  photo?: File = undefined;
  /** The server has made a report of this photo. */
  isReported = false;
  /** Whether the resident has agreed to the explanation of what the photos are for. */
  private isExplained = false;
  /** The address of the uploaded photo, and the request for its report. A retry goes on from here. */
  #sent = { url: '', reading: new AddOnce() };

  constructor(entry: Entry<'/health/self-exam/capture'>) {
    this.exam = examOf(entry.args?.type);
    this.camera.isOn = false;
    makeAutoObservable(this, { photo: observableRef }, { autoBind: true });
  }

  onReady() {
    this.openCamera();
  }

  /** Explains what the photos are for before the phone asks for the camera permission. */
  openCamera = once(async () => {
    if (!this.isExplained && !(await CameraUtils.checkCameraPermission())) {
      const agreed = await askConfirm({
        title: `${examWords[this.exam].title} 拍摄说明`,
        message: '相机仅用于拍摄本次检测所需的面部、舌部或眼部照片。检测结果仅供健康参考，不构成医疗诊断。',
        confirmText: '继续',
        cancelText: '暂不使用',
      });
      if (!agreed) return;
      this.isExplained = true;
    }
    if (!this.photo) this.camera.isOn = true;
  });

  get isWatching() {
    const isBusy = this.capturePhoto.isRunning || this.pickFromGallery.isRunning;
    return this.autoDetectEnabled && !isBusy && !this.photo;
  }

  updateAutoDetect(isOn: boolean) {
    this.autoDetectEnabled = isOn;
  }

  /** Takes a photo. `byItself` is false for the shutter button, true when the picture was well lit and still. */
  capturePhoto = once(
    async (byItself: boolean) => {
      if (!this.camera.live) {
        if (this.camera.isOn) throw new Failure('相机未准备好');
        return this.openCamera();
      }
      this.hold(await this.camera.takePhoto());
      if (byItself) toast('已自动完成拍照');
    },
    () => toast(this.camera.live ? '拍照失败，请稍后重试' : '相机未准备好'),
  );

  private hold(photo: File) {
    this.photo = photo;
    this.#sent = { url: '', reading: new AddOnce() };
    this.isReported = false;
    this.camera.isOn = false;
  }

  pickFromGallery = once(
    async () => {
      const [photo] = await AlbumUtils.pickPictures();
      if (photo) this.hold(photo);
    },
    () => toast('图片获取失败，请稍后重试'),
  );

  retake() {
    this.photo = undefined;
    this.openCamera();
  }

  generateReport = once(async () => {
    const { photo, exam } = this;
    if (!photo) return toast('请先拍照或选择图片');
    const sent = this.#sent;
    sent.url ||= (await uploadSingleFile(photo)).url.trim();
    if (!sent.url) throw new Failure('图片上传失败');
    const isRead = async () => {
      const { rows = [] } = await getSelfExamRecordList(exam, 1, TokenService.userId);
      return rows.some(({ imageUrl }) => imageUrl === sent.url);
    };
    await sent.reading.run(() => submitSelfExamImage(exam, sent.url), isRead);
    if (this.photo === photo) this.isReported = true;
    toast(`${examWords[exam].title} 报告生成成功`);
  });

  openRecordList() {
    nav.push('/health/self-exam/records', { type: this.exam });
  }
}
