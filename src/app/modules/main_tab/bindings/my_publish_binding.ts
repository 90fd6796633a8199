import { page } from '@/app/core/navigation/entry';
import { MyPublishController } from '../controllers/my_publish_controller';
import { MyPublishView } from '../views/my_publish_view';

declare global {
  interface PageTypes {
    '/mine/publish': { args?: undefined };
  }
}

export default page(MyPublishView, (entry) => entry.put(MyPublishController));
