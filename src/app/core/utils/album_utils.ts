import { permissions } from '@/platform/permissions';
import { PermissionRequestGuard } from './permission_request_guard';

/** May the app read the phone's pictures? */
export const AlbumUtils = {
  checkPhotoPermission: async () => (await permissions.check('photo_library')) === 'granted',
  requestPhotoPermission: () => PermissionRequestGuard.request('photo_library'),
};
