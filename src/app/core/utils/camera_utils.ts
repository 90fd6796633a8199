import { permissions } from '@/platform/permissions';
import { PermissionRequestGuard } from './permission_request_guard';

const has = async (name: 'camera' | 'microphone') => (await permissions.check(name)) === 'granted';

/** May the app film and record? The checks never ask, the requests do. */
export const CameraUtils = {
  checkCameraPermission: () => has('camera'),
  checkMicrophonePermission: () => has('microphone'),
  checkVideoPermission: async () => (await has('camera')) && (await has('microphone')),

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
};
