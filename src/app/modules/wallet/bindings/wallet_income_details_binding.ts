import { page } from '@/app/core/navigation/entry';
import { WalletController } from '../controllers/wallet_controller';
import { WalletIncomeDetailsView } from '../views/wallet_income_details_view';

export default page(WalletIncomeDetailsView, (entry) => entry.put(WalletController));
