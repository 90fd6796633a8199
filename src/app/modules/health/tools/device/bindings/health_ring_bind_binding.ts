import { page } from '@/app/core/navigation/entry';
import {
  type BoundRing,
  HealthRingBindController,
  type RingBindArguments,
} from '../controllers/health_ring_bind_controller';
import { HealthRingBindView } from '../views/health_ring_bind_view';

declare global {
  interface PageTypes {
    '/health/device/ring-bind': { args?: RingBindArguments; result: BoundRing };
  }
}

export default page(HealthRingBindView, (entry) => entry.put(HealthRingBindController));
