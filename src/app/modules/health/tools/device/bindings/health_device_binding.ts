import { page } from '@/app/core/navigation/entry';
import { HealthDeviceController } from '../controllers/health_device_controller';
import { HealthDeviceView } from '../views/health_device_view';

export default page(HealthDeviceView, (entry) => entry.put(HealthDeviceController));
