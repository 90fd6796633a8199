import { page } from '@/app/core/navigation/entry';
import { WalletController } from '../controllers/wallet_controller';
import { WalletRechargeView } from '../views/wallet_recharge_view';

export default page(WalletRechargeView, (entry) => entry.put(WalletController));
