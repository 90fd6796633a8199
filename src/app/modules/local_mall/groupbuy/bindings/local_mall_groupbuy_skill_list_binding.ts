import { page } from '@/app/core/navigation/entry';
import { onNewDay } from '@/app/core/utils/new_day';
import { LocalMallGroupbuySkillListController } from '../controllers/local_mall_groupbuy_skill_list_controller';
import { LocalMallGroupbuySkillListView } from '../views/local_mall_groupbuy_skill_list_view';

export default page(LocalMallGroupbuySkillListView, (entry) =>
  onNewDay(entry, entry.put(LocalMallGroupbuySkillListController).refreshData),
);
