import { page } from '@/app/core/navigation/entry';
import { WalletController } from '../controllers/wallet_controller';
import { WalletCardPackageView } from '../views/wallet_card_package_view';

export default page(WalletCardPackageView, (entry) => entry.put(WalletController));
