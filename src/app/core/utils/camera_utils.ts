import { filePicker, type Lens } from '@/platform/file_picker';
import { CameraFailure } from '@/platform/live_camera';
import { permissions } from '@/platform/permissions';
import { Failure } from './failure';
import { fitPictures } from './fit_pictures';
import { PermissionRequestGuard } from './permission_request_guard';
import { bySameResident } from './same_resident';

const has = async (name: 'camera' | 'microphone') => (await permissions.check(name)) === 'granted';

/** May the app film and record? The checks never ask, the requests do. `CameraView` shows what the camera sees. */
export const CameraUtils = {
  checkCameraPermission: () => has('camera'),

  requestCameraPermission: ({ respectCooldown = true } = {}) =>
    PermissionRequestGuard.request('camera', { respectCooldown }),
  /** Asked for with a press on a "speak" button, so a refusal of this morning doesn't count. */
  requestMicrophonePermission: ({ respectCooldown = false } = {}) =>
    PermissionRequestGuard.request('microphone', { respectCooldown }),
  async checkAndRequestVideoPermission({ respectCooldown = true } = {}) {
    const camera = await CameraUtils.requestCameraPermission({ respectCooldown });
    const microphone = await CameraUtils.requestMicrophonePermission({ respectCooldown });
    return camera && microphone;
  },

  /** Opens the phone's own camera app; undefined when the resident cancels. Ready for upload, `fileAddress` shows it. */
  async takePhoto(lens: Lens = 'back'): Promise<File | undefined> {
    const shot = filePicker.photo(lens).catch((error) => {
      throw error instanceof CameraFailure ? new Failure('需要相机权限') : error;
    });
    const photo = await bySameResident(shot);
    if (!photo) return undefined;
    const [fitting] = await fitPictures([photo]);
    if (!fitting) throw new Failure('照片无法读取，请重试');
    return fitting;
  },
};
