import { page } from '@/app/core/navigation/entry';
import { PaySuccessPrizeController } from '../controllers/pay_success_prize_controller';
import { PaySuccessPrizeView } from '../views/pay_success_prize_view';

export default page(PaySuccessPrizeView, (entry) => entry.put(PaySuccessPrizeController));
