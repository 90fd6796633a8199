import { page } from '@/app/core/navigation/entry';
import {
  HealthPulseMeasurementController,
  type PulseArguments,
} from '../controllers/health_pulse_measurement_controller';
import { HealthPulseMeasurementView } from '../views/health_pulse_measurement_view';

declare global {
  interface PageTypes {
    '/health/pulse-measurement': { args?: PulseArguments };
  }
}

export default page(HealthPulseMeasurementView, (entry) => entry.put(HealthPulseMeasurementController));
