import { mallTab, mineTab, openMainTab, squareChannels, squareTab } from '@/app/core/navigation/main_tabs';
import { nav } from '@/app/core/navigation/navigator';
import { comingSoon } from '@/app/core/utils/coming_soon';
import { toast } from '@/app/core/widgets/toast';
import film from '@/assets/images/ic_main_video.webp';
import around from '@/assets/images/icon_main_around.webp';
import cross from '@/assets/images/icon_main_close.webp';
import person from '@/assets/images/icon_main_personal.webp';
import mall from '@/assets/images/icon_main_shopping.webp';
import society from '@/assets/images/icon_main_society.webp';

/** The menu of the 互帮互助 page. A tap closes it; the last entry does nothing else. */
export const homeMenu = [
  { word: '公益捐助', icon: society, open: () => toast(comingSoon) },
  { word: '周边求助', icon: around, open: () => nav.push('/welfare/arount/assist/home') },
  {
    word: '爱心视频',
    icon: film,
    open: () => openMainTab(squareTab, { squareCurrentIndex: squareChannels.films }),
  },
  { word: '澄屿商城', icon: mall, open: () => openMainTab(mallTab) },
  { word: '个人中心', icon: person, open: () => openMainTab(mineTab) },
  { word: '', icon: cross, open: () => {} },
];
