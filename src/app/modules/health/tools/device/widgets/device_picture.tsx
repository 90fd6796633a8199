import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { type HealthDeviceItem, isPulseDevice } from '@/app/data/models/health/health_device_item';
import ring from '@/assets/images/health_device_detail_watch.webp';
import scale from '@/assets/images/health_device_scale.webp';
import watch from '@/assets/images/health_device_watch.webp';
import pulse from '@/assets/images/health_sign_icon_heart.webp';
import pressure from '@/assets/images/health_sign_icon_pressure.webp';
import sugar from '@/assets/images/health_sign_icon_sugar.webp';

const pictures = { ring, scale, watch };

function pictureOf(device: HealthDeviceItem): string {
  if (isPulseDevice(device)) return pulse;
  if (device.kind === 'scale' && device.name.includes('血压')) return pressure;
  if (device.kind === 'scale' && device.name.includes('血糖')) return sugar;
  return pictures[device.kind];
}

export const DevicePicture = ({ device }: { device: HealthDeviceItem }) => (
  <FallbackPicture src={device.iconUrl} fallback={pictureOf(device)} />
);
