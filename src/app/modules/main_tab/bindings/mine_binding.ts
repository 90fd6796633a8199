import { page } from '@/app/core/navigation/entry';
import { MinePageController } from '../controllers/mine_page_controller';
import { MinePage } from '../views/mine_page';

export default page(MinePage, (entry) => entry.lazyPut(MinePageController));
