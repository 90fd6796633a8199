import { when } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import { PermissionRequestGuard } from '@/app/core/utils/permission_request_guard';
import pin from '@/assets/images/location_simple.svg?raw';
import { preferences } from '@/platform/preferences';
import { explainPermission } from './permission_dialog';

const consentKey = 'location_purpose_consent_v2';
const guardKey = 'location_purpose';

export const hasLocalizedRecommendationLocationConsent = () => preferences.get(consentKey) === 'true';

let asking: Promise<boolean> | undefined;

/**
 * Asks the resident once whether the app may use their position for health warnings and recommendations.
 * After a no it asks again a day later at the earliest.
 */
export function showLocalizedRecommendationLocationPurposeDialog(): Promise<boolean> {
  asking ??= ask().finally(() => {
    asking = undefined;
  });
  return asking;
}

async function ask(): Promise<boolean> {
  if (hasLocalizedRecommendationLocationConsent()) return true;
  // Waits until the entry page has been replaced, because a dialog over it would close with it.
  await when(() => nav.pages.length > 0 && nav.pages.every(({ name }) => name !== '/auth-gate'));
  if (!PermissionRequestGuard.canShowDialog(guardKey)) return false;
  await PermissionRequestGuard.markDialogShown(guardKey);
  const answer = await explainPermission({
    name: '位置信息',
    description: '用于记录健康设备异常预警位置，并根据所在地区提供附近门店、活动等服务',
    icon: pin,
    confirmText: '继续',
  });
  if (answer) await preferences.set(consentKey, 'true');
  else if (answer === undefined) await PermissionRequestGuard.clear(guardKey);
  return answer === true;
}
