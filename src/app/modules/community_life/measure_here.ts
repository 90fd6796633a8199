import { Failure } from '@/app/core/utils/failure';
import { LocationUtils } from '@/app/core/utils/location_utils';
import type { MapPoint } from '@/app/core/utils/map_projection';
import { bySameResident } from '@/app/core/utils/same_resident';

/** Measures the phone's current position, for signing in at a place. Throws if that fails. */
export async function measureHere(): Promise<MapPoint> {
  const point = await bySameResident(LocationUtils.measurePosition());
  if (!point) throw new Failure('定位失败，请检查定位权限后重试');
  return point;
}
