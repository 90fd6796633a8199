import { page } from '@/app/core/navigation/entry';
import { WalletController } from '../controllers/wallet_controller';
import { WalletDetailsView } from '../views/wallet_details_view';

export default page(WalletDetailsView, (entry) => entry.put(WalletController));
