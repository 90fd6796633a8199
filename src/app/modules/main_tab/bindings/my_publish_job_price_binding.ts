import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import type { SecondhSoldOrderModel } from '@/app/data/models/order/secondh_sold_order';
import { MyPublishJobPriceController } from '../controllers/my_publish_job_price_controller';
import { MyPublishJobPriceView } from '../views/my_publish_job_price_view';

declare global {
  interface PageTypes {
    /** `price` is in yuan. `order` is the unpaid order of a second-hand item. */
    '/mine/publish/job-price': {
      args: { kind: 'job' | 'secondHand'; id: Int64; price: number; order?: SecondhSoldOrderModel };
      result: true;
    };
  }
}

export default page(MyPublishJobPriceView, (entry) => entry.put(MyPublishJobPriceController));
