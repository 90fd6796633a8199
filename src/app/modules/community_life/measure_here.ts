import { Failure } from '@/app/core/utils/failure';
import { LocationUtils } from '@/app/core/utils/location_utils';
import { bySameResident } from '@/app/core/utils/same_resident';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { geolocation } from '@/platform/geolocation';

/** Measures the phone's current position, for signing in at a place. Throws if that fails. */
export async function measureHere() {
  const point = await bySameResident(LocationUtils.measurePosition());
  if (point) return point;
  if (!(await geolocation.isOn())) msgSnackbar('请先开启系统定位服务');
  throw new Failure('定位失败，请检查定位权限后重试');
}
