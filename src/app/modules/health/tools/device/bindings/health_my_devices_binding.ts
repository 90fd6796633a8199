import { page } from '@/app/core/navigation/entry';
import { onReturn } from '@/app/core/navigation/on_return';
import { type DeviceArguments, HealthDeviceController } from '../controllers/health_device_controller';
import { HealthMyDevicesView } from '../views/health_my_devices_view';

declare global {
  interface PageTypes {
    '/health/my-devices': { args?: DeviceArguments };
    '/health/device': { args?: DeviceArguments };
  }
}

export default page(HealthMyDevicesView, (entry) =>
  // Also after a relative has bound or unbound something meanwhile.
  onReturn(entry, entry.put(HealthDeviceController).returnToList),
);
