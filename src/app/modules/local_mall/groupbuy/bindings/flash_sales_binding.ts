import { page } from '@/app/core/navigation/entry';
import { FlashSalesController } from '../controllers/flash_sales_controller';
import { FlashSalesView } from '../views/flash_sales_view';

export default page(FlashSalesView, (entry) => entry.put(FlashSalesController));
