import { localTimeText } from '@/app/core/utils/common';
import { DeviceIdUtils } from '@/app/core/utils/device_id_utils';
import { DioHttp } from '@/app/core/utils/dio_http';
import type { LocationInfoModel } from '@/app/data/models/location_info_model';

/** Tells the server where the phone is, so that it can record where a health warning happened. */
export async function reportCommunityLocation({ latitude, longitude }: LocationInfoModel) {
  const deviceId = await DeviceIdUtils.getDeviceId();
  return DioHttp.post('community/ymPush/location/report', {
    data: { deviceId, latitude, longitude, platform: 1, appCode: 1, locTime: localTimeText() },
  });
}
