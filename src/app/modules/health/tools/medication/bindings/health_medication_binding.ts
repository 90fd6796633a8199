import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HealthMedicationController } from '../controllers/health_medication_controller';
import { HealthMedicationView } from '../views/health_medication_view';

declare global {
  interface PageTypes {
    /** What a member of the family takes; without one, the resident. */
    '/health/medication': {
      args?: { fileId?: Int64 | string; relationId?: Int64 | string };
      result: undefined;
    };
  }
}

export default page(HealthMedicationView, (entry) => {
  entry.put(HealthMedicationController);
});
