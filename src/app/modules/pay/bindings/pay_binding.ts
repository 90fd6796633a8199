import { page } from '@/app/core/navigation/entry';
import { PayController } from '../controllers/pay_controller';
import { PayView } from '../views/pay_view';

export default page(PayView, (entry) => entry.put(PayController));
