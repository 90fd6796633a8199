import { page } from '@/app/core/navigation/entry';
import { MainTabs } from '@/app/core/navigation/main_tabs';
import { MainTabController } from '../controllers/main_tab_controller';
import { MinePageController } from '../controllers/mine_page_controller';
import { MainTabView } from '../views/main_tab_view';

declare global {
  interface PageTypes {
    /** Selects the tab and what it shows, see `readShellArguments`. */
    '/main/tab': { args?: Record<string, unknown> };
  }
}

export default page(MainTabView, (entry) => {
  entry.put(MainTabs);
  entry.put(MainTabController);
  // Made with the shell and not with its tab, which then opens with its data. Other pages use the profile, too.
  entry.put(MinePageController);
});
