import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { FootBar } from '@/app/core/widgets/sum_bar';
import { useBack } from '@/app/core/widgets/use_back';
import menu from '@/assets/images/ic_social_assist_menu.webp';
import find from '@/assets/images/search.svg?raw';
import ground from '@/assets/images/social_assist_bg.webp';
import { errorTexts } from '../../error_texts';
import { askToSignIn, openDonationForm, openSocialAssist } from '../controllers/open_social_assist';
import { SocialAssistHomeController } from '../controllers/social_assist_home_controller';
import { homeMenu } from '../home_menu';
import { NoSocialAssist } from '../widgets/no_social_assist';
import { SocialAssistHomeCard } from '../widgets/social_assist_home_card';
import css from './social_assist_home_view.module.css';

export const SocialAssistHomeView = observer(function SocialAssistHomeView() {
  const home = useController(SocialAssistHomeController);
  const { socialTotalMoney = '', socialTotalNum = '' } = home.statistics.value ?? {};
  const search = (
    <button type="button" aria-label="搜索" onClick={() => nav.push('/social/assist/search')}>
      <Icon svg={find} size={20} color="currentColor" />
    </button>
  );
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="互帮互助" actions={search} />
      <ScrollView className="grow" onRefresh={home.refreshAll}>
        <header className={`num ${css.header}`} style={{ backgroundImage: `url(${ground})` }}>
          {socialTotalMoney && <span>共筹款{socialTotalMoney}元</span>}
          {socialTotalNum && <span>帮助{socialTotalNum}笔</span>}
        </header>
        <InfiniteList
          list={home.items}
          columns={1}
          errorTexts={errorTexts}
          itemBuilder={(project) => (
            <SocialAssistHomeCard
              project={project}
              onTap={() => askToSignIn() && openSocialAssist(project)}
              onHelp={() => openDonationForm(project)}
            />
          )}
          empty={<NoSocialAssist text="暂无救助项目" />}
        />
        <div className={css.end} />
      </ScrollView>
      <button type="button" className={css.menuButton} aria-label="菜单" onClick={() => home.showMenu(true)}>
        <img src={menu} alt="" />
      </button>
      <FootBar>
        <PrimaryBtn size="big" text="我也要筹款" onTap={home.startFundraising} />
      </FootBar>
      {home.isMenuOpen && <Menu home={home} />}
    </div>
  );
});

function Menu({ home }: { home: SocialAssistHomeController }) {
  useBack(true, () => home.showMenu(false));
  return (
    <div className={css.menu}>
      <button
        type="button"
        className={css.veil}
        aria-label="收起菜单"
        data-deliberate
        onClick={() => home.showMenu(false)}
      />
      {homeMenu.map(({ word, icon }, i) => (
        <button key={icon} type="button" aria-label={word || '关闭'} onClick={() => home.handleMenuTap(i)}>
          <img src={icon} alt="" />
          {word}
        </button>
      ))}
    </div>
  );
}
