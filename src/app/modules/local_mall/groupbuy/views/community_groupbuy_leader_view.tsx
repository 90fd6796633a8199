import { useController } from '@/app/core/navigation/use_controller';
import { Block } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { ListTabs } from '@/app/core/widgets/list_tabs';
import { EmptyState } from '@/app/core/widgets/states';
import way from '@/assets/images/community_groupbuy_navigate.svg?raw';
import logo from '@/assets/images/groupbuy_leader_logo.webp';
import phone from '@/assets/images/phone_line.svg?raw';
import { CommunityGroupbuyLeaderController } from '../controllers/community_groupbuy_leader_controller';
import { CommunityGroupbuyRecentCard } from '../widgets/community_groupbuy_recent_card';
import { OutlineButton } from '../widgets/outline_button';
import css from './local_mall_groupbuy_skill_detail_view.module.css';
import tabbed from './tabbed_lists.module.css';

export const CommunityGroupbuyLeaderView = () => {
  const { leader, products, selectType, callLeader, navigate } = useController(
    CommunityGroupbuyLeaderController,
  );
  const { siteName, groupNum, maskedPhone, address } = leader;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="团长详情" />
      <Block className={css.about}>
        <div className={css.leader}>
          <img src={logo} alt="" />
          <div className="grow">
            <b className="cut">{siteName || '自提点'}</b>
            <small className="num">
              发起团购次数<i className={css.ends}>{groupNum}</i>次　{maskedPhone}
            </small>
          </div>
          <OutlineButton icon={phone} text="联系团长" onTap={callLeader} />
        </div>
        <div className={css.leader}>
          <span className="grow cut-2">{address}</span>
          <OutlineButton icon={way} text="导航" isQuiet onTap={navigate} />
        </div>
      </Block>
      <div className={`${tabbed.lists} ${css.offers}`}>
        <ListTabs
          of={products}
          onChoose={selectType}
          gap="var(--s-3)"
          empty={<EmptyState text="暂无团购商品" />}
          errorTexts={{ title: '团购信息加载失败' }}
          itemBuilder={(group) => <CommunityGroupbuyRecentCard group={group} action="查看团长商品" />}
        />
      </div>
    </div>
  );
};
