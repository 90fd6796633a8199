import { page } from '@/app/core/navigation/entry';
import { onReturn } from '@/app/core/navigation/on_return';
import { HealthDeviceController } from '../controllers/health_device_controller';
import { HealthDeviceProductsView } from '../views/health_device_products_view';

export default page(HealthDeviceProductsView, (entry) =>
  onReturn(entry, entry.put(HealthDeviceController).myDevices.refresh),
);
