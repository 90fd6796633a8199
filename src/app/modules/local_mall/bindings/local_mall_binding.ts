import { onNewDay } from '@/app/core/utils/new_day';
import type { TabPage } from '@/app/modules/main_tab/main_tabs';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { LocalMallPage } from '../views/local_mall_page';

const tab: TabPage = {
  view: LocalMallPage,
  // Yesterday's offers may be over.
  binding: (entry) => onNewDay(entry, entry.put(LocalMallLogic).home.refreshLocalMallData),
};
export default tab;
