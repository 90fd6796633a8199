import { offerSettings } from '@/app/core/widgets/permission_dialog';
import { filePicker, type Lens } from '@/platform/file_picker';
import { CameraFailure } from '@/platform/live_camera';
import { permissions } from '@/platform/permissions';
import { Failure } from './failure';
import { fitPictures } from './fit_pictures';
import { PermissionRequestGuard } from './permission_request_guard';
import { bySameResident } from './same_resident';

const isGranted = async (name: 'camera' | 'microphone') => (await permissions.check(name)) === 'granted';

/** Camera and microphone: checks never ask for permission, requests do. `CameraView` shows a live picture. */
export const CameraUtils = {
  checkCameraPermission: () => isGranted('camera'),

  requestCameraPermission: ({ respectCooldown = true } = {}) =>
    PermissionRequestGuard.request('camera', { respectCooldown }),
  /** Asks again even after a recent refusal, as the resident has just pressed a "speak" button. */
  requestMicrophonePermission: ({ respectCooldown = false } = {}) =>
    PermissionRequestGuard.request('microphone', { respectCooldown }),
  async checkAndRequestVideoPermission({ respectCooldown = true } = {}) {
    const camera = await CameraUtils.requestCameraPermission({ respectCooldown });
    const microphone = await CameraUtils.requestMicrophonePermission({ respectCooldown });
    return camera && microphone;
  },

  /** Takes a photo with the phone's camera app, ready for upload; undefined when cancelled. `fileAddress` shows it. */
  async takePhoto(lens: Lens = 'back'): Promise<File | undefined> {
    const shot = filePicker.photo(lens).catch((error) => {
      if (!(error instanceof CameraFailure)) throw error;
      if (error.reason === 'missing') throw new Failure('没有可用的相机');
      if (!offerSettings('相机')) throw new Failure('需要相机权限');
      return undefined;
    });
    const photo = await bySameResident(shot);
    if (!photo) return undefined;
    const [fitting] = await fitPictures([photo]);
    if (!fitting) throw new Failure('照片无法读取，请重试');
    return fitting;
  },
};
