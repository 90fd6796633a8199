import { CameraUtils } from '@/app/core/utils/camera_utils';
import { PermissionRequestGuard } from '@/app/core/utils/permission_request_guard';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { explainPermission } from '@/app/core/widgets/permission_dialog';
import videoCamera from '@/assets/images/video_camera.svg?raw';
import { permissions } from '@/platform/permissions';

/** Asks for camera and microphone, and explains why if refused. Resolves to whether both are granted. */
export async function showVideoPermissionDialog(): Promise<boolean> {
  if (await CameraUtils.checkAndRequestVideoPermission()) return true;
  const keys = ['camera', 'microphone'];
  if (!keys.some(PermissionRequestGuard.canShowDialog)) return false;
  const agreed = await explainPermission({
    name: '相机和麦克风',
    description: '用于拍摄、录制视频和语音沟通',
    icon: videoCamera,
    confirmText: '去授权',
  });
  await Promise.all(keys.map(PermissionRequestGuard.markDialogShown));
  return agreed === true && requestVideoOrOpenSettings();
}

/** Asks again, and opens the phone's settings if refused. Resolves to whether camera and microphone are granted. */
export async function requestVideoOrOpenSettings(): Promise<boolean> {
  if (await CameraUtils.checkAndRequestVideoPermission({ respectCooldown: false })) return true;
  msgSnackbar('系统未再次弹出相机/麦克风授权，请前往设置手动开启');
  await permissions.openSettings();
  return false;
}
