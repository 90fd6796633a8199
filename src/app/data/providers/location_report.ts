import { DeviceIdUtils } from '@/app/core/utils/device_id_utils';
import { DioHttp } from '@/app/core/utils/dio_http';
import type { LocationInfoModel } from '@/app/data/models/location_info_model';
import { clock } from '@/platform/clock';

/** "2026-03-05 09:07:03", in the phone's time. */
export function localTimeText(milliseconds: number): string {
  const date = new Date(milliseconds);
  const two = (value: number) => String(value).padStart(2, '0');
  const day = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join('-');
  return `${day} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':')}`;
}

/** Tells the server where the phone is, so that it can record where a health warning happened. */
export async function reportCommunityLocation({ latitude, longitude }: LocationInfoModel) {
  const deviceId = await DeviceIdUtils.getDeviceId();
  const locTime = localTimeText(clock.now());
  return DioHttp.post('community/ymPush/location/report', {
    data: { deviceId, latitude, longitude, platform: 1, appCode: 1, locTime },
  });
}
