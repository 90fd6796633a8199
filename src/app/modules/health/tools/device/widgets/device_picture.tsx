import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { type HealthDeviceItem, isPulseDevice } from '@/app/data/models/health/health_device_item';
import ring from '@/assets/images/health_device_detail_watch.webp';
import scale from '@/assets/images/health_device_scale.webp';
import watch from '@/assets/images/health_device_watch.webp';
import pulse from '@/assets/images/health_sign_icon_heart.webp';

const pictures = { ring, scale, watch };

export const DevicePicture = ({ device }: { device: HealthDeviceItem }) => (
  <FallbackPicture src={device.iconUrl} fallback={isPulseDevice(device) ? pulse : pictures[device.kind]} />
);
