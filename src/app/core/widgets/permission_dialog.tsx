import { nav } from '@/app/core/navigation/navigator';
import { LocationUtils } from '@/app/core/utils/location_utils';
import { once } from '@/app/core/utils/once';
import { PermissionRequestGuard } from '@/app/core/utils/permission_request_guard';
import pin from '@/assets/images/location_simple.svg?raw';
import { geolocation } from '@/platform/geolocation';
import { permissions } from '@/platform/permissions';
import { askConfirm } from './confirm_dialog';
import { DialogButtons } from './dialog_buttons';
import { Icon } from './icon';
import { msgSnackbar } from './msg_snackbar';
import css from './permission_dialog.module.css';

interface Explanation {
  /** What the app wants to use, such as "位置信息". */
  name: string;
  /** Why the app needs it. */
  description: string;
  icon: string;
  confirmText: string;
}

/** Explains a permission before the phone asks for it. Resolves with undefined if the page closes before an answer. */
export const explainPermission = ({ name, description, icon, confirmText }: Explanation) =>
  nav.dialog<boolean>(
    (close) => (
      <div className={css.dialog}>
        <div className={css.icon}>
          <Icon svg={icon} color="currentColor" />
        </div>
        <h2>“澄屿坊”请求访问您的{name}</h2>
        <p>{description}</p>
        <DialogButtons confirmText={confirmText} close={close} />
      </div>
    ),
    { dismissible: false },
  );

const refused = new Set<string>();

/**
 * Call after a refusal. Phones ask for a permission once or twice, then only their settings help: from the second refusal
 * on, this offers to open them. Returns nothing the first time, and later a promise that lasts until the answer.
 */
export function offerSettings(permission: string): Promise<void> | undefined {
  if (refused.has(permission)) return askForSettings(permission);
  refused.add(permission);
  return undefined;
}

/** Asks only once if several calls come in while nobody looks at the phone. */
const askForSettings = once(async (permission: string) => {
  const agreed = await askConfirm({
    message: `请在系统设置中允许${permission}权限`,
    confirmText: '前往设置',
    delaysButtons: true,
    ignoresOutsideTap: true,
  });
  if (agreed) await permissions.openSettings();
});

/**
 * Requests the location permission if it is missing. Resolves with whether the app has it; with false after "去授权",
 * whose outcome isn't awaited.
 */
export async function showLocationPermissionDialog(): Promise<boolean> {
  if (await LocationUtils.hasLocationPermission()) return true;
  if (await LocationUtils.requestLocationPermission()) return true;
  // While its location service is off, the phone can't tell whether the app has the permission.
  if (!PermissionRequestGuard.canShowDialog('location') || !(await geolocation.isOn())) return false;
  const agreed = await explainPermission({
    name: '位置信息',
    description: '用于根据您所在地区提供更合适的推荐内容和服务（如附近门店、活动等）',
    icon: pin,
    confirmText: '去授权',
  });
  await PermissionRequestGuard.markDialogShown('location');
  if (agreed) requestLocationOrOpenSettings();
  return false;
}

/**
 * Requests the location permission, or opens the phone's settings if the phone no longer asks. Resolves with whether
 * the permission was granted.
 */
export async function requestLocationOrOpenSettings(): Promise<boolean> {
  if (await LocationUtils.requestLocationPermission({ respectCooldown: false })) return true;
  if (!(await geolocation.isOn())) {
    msgSnackbar('请先开启系统定位服务');
    return false;
  }
  msgSnackbar('系统未再次弹出定位授权，请前往设置手动开启');
  await permissions.openSettings();
  return false;
}
