import type { TabPage } from '@/app/modules/main_tab/main_tabs';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { LocalMallPage } from '../views/local_mall_page';

const tab: TabPage = { view: LocalMallPage, binding: (entry) => entry.put(LocalMallLogic) };
export default tab;
