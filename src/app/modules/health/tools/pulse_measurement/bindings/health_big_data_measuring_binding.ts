import { page } from '@/app/core/navigation/entry';
import { HealthPulseMeasurementController } from '../controllers/health_pulse_measurement_controller';
import { HealthBigDataMeasuringView } from '../views/health_big_data_measuring_view';

export default page(HealthBigDataMeasuringView, (entry) => entry.put(HealthPulseMeasurementController));
