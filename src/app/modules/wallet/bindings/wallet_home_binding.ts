import { page } from '@/app/core/navigation/entry';
import { WalletController } from '../controllers/wallet_controller';
import { WalletHomeView } from '../views/wallet_home_view';

export default page(WalletHomeView, (entry) => entry.put(WalletController));
