import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { MyPublishJobPriceController } from '../controllers/my_publish_job_price_controller';
import { MyPublishJobPriceView } from '../views/my_publish_job_price_view';

declare global {
  interface PageTypes {
    /** The prices are in yuan; the buyer pays for sending the thing, too. */
    '/mine/publish/job-price': {
      args: { kind: 'job' | 'secondHand'; id: Int64; price: number; expressPrice?: number };
      result: true;
    };
  }
}

export default page(MyPublishJobPriceView, (entry) => entry.put(MyPublishJobPriceController));
