import { page } from '@/app/core/navigation/entry';
import { WalletController } from '../controllers/wallet_controller';
import { WalletWithdrawView } from '../views/wallet_withdraw_view';

export default page(WalletWithdrawView, (entry) => entry.put(WalletController));
