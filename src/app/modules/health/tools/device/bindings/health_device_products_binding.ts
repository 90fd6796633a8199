import { page } from '@/app/core/navigation/entry';
import { HealthDeviceController } from '../controllers/health_device_controller';
import { HealthDeviceProductsView } from '../views/health_device_products_view';

export default page(HealthDeviceProductsView, (entry) => entry.put(HealthDeviceController));
