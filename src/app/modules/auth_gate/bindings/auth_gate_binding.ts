import { page } from '@/app/core/navigation/entry';
import { AuthGateController } from '../controllers/auth_gate_controller';
import { AuthGateView } from '../views/auth_gate_view';

export default page(AuthGateView, (entry) => entry.put(AuthGateController));
