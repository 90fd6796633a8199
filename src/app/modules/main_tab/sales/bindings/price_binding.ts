import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { PriceController } from '../controllers/price_controller';
import { PriceView } from '../views/price_view';

declare global {
  interface PageTypes {
    /** The price is in yuan. */
    '/mine/publish/job-price': {
      args: { kind: 'job' | 'secondHand'; id: Int64; price: number };
      result: true;
    };
  }
}

export default page(PriceView, (entry) => entry.put(PriceController));
