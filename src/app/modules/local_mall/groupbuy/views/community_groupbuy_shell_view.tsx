import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { agoText } from '@/app/core/utils/days';
import type { PagedList } from '@/app/core/utils/paged_list';
import { readDate } from '@/app/core/utils/readers';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { usePartsAutoRetry } from '@/app/core/widgets/use_auto_retry';
import type { CommunityGroupbuyMessageModel } from '@/app/data/models/groupbuy/groupbuy_portal';
import home from '@/assets/images/groupbuy_tab_home.svg?raw';
import homeChosen from '@/assets/images/groupbuy_tab_home_selected.svg?raw';
import message from '@/assets/images/groupbuy_tab_message.svg?raw';
import messageChosen from '@/assets/images/groupbuy_tab_message_selected.svg?raw';
import order from '@/assets/images/groupbuy_tab_order.svg?raw';
import orderChosen from '@/assets/images/groupbuy_tab_order_selected.svg?raw';
import recent from '@/assets/images/groupbuy_tab_recent.svg?raw';
import recentChosen from '@/assets/images/groupbuy_tab_recent_selected.svg?raw';
import { CommunityGroupbuyOrderController } from '../controllers/community_groupbuy_order_controller';
import { CommunityGroupbuyShellController } from '../controllers/community_groupbuy_shell_controller';
import { BottomBarTabs } from '../widgets/bottom_bar_tabs';
import { CommunityGroupbuyRecentCard } from '../widgets/community_groupbuy_recent_card';
import { GroupOrders } from './community_groupbuy_order_view';
import css from './community_groupbuy_shell_view.module.css';
import { LocalMallGroupbuyIndexView } from './local_mall_groupbuy_index_view';

/** Group buying, with tabs for the products, recent groups, messages and the resident's orders. */
export const CommunityGroupbuyShellView = observer(function CommunityGroupbuyShellView() {
  const shell = useController(CommunityGroupbuyShellController);
  usePartsAutoRetry([shell.unreadCount]);
  const tabs = [
    { word: '首页', icon: home, chosenIcon: homeChosen },
    { word: '近期跟团', icon: recent, chosenIcon: recentChosen },
    { word: '消息', icon: message, chosenIcon: messageChosen, badge: shell.unreadCount.value },
    { word: '订单', icon: order, chosenIcon: orderChosen },
  ];
  return (
    <div className={`screen ${css.shell}`}>
      <BottomBarTabs tabs={tabs} chosen={shell.currentTab} onChoose={shell.selectTab}>
        {(tab) =>
          [
            <LocalMallGroupbuyIndexView key={0} />,
            <Recent key={1} />,
            <Messages key={2} />,
            <Orders key={3} />,
          ][tab]
        }
      </BottomBarTabs>
    </div>
  );
});

const Orders = () => (
  <>
    <h1 className={css.bar}>订单管理</h1>
    <GroupOrders orders={useController(CommunityGroupbuyOrderController)} />
  </>
);

const Recent = () => {
  const { recent: groups, openLeader } = useController(CommunityGroupbuyShellController);
  return (
    <ListTab title="近期跟团" list={groups} empty="暂无跟团信息">
      {(group) => (
        <CommunityGroupbuyRecentCard group={group} action="查看近期跟团" onLeader={() => openLeader(group)} />
      )}
    </ListTab>
  );
};

const Messages = () => (
  <ListTab title="消息" list={useController(CommunityGroupbuyShellController).messages} empty="暂无消息">
    {(one) => <Message {...one} />}
  </ListTab>
);

interface ListTabProps<T> {
  title: string;
  list: PagedList<T>;
  empty: string;
  children: (item: T) => ReactNode;
}

const ListTab = <T,>({ title, list, empty, children }: ListTabProps<T>) => (
  <>
    <h1 className={css.bar}>{title}</h1>
    <ScrollView className="grow" onRefresh={list.refresh}>
      <InfiniteList
        list={list}
        columns={1}
        gap="var(--s-3)"
        itemBuilder={children}
        empty={<EmptyState text={empty} />}
        errorTexts={{ title: `${title}加载失败` }}
      />
    </ScrollView>
  </>
);

function Message({
  groupProductName,
  groupProductCode,
  title,
  message,
  downTime,
  createTime,
}: CommunityGroupbuyMessageModel) {
  const date = readDate(createTime);
  return (
    <article className={css.message}>
      <header>
        <span className="cut">{groupProductName}</span>
        <small className="num">团编号:{groupProductCode}</small>
      </header>
      <h3>
        {title}
        <small>{date ? agoText(date) : createTime}</small>
      </h3>
      <p>{message}</p>
      <small className="num">下单时间：{downTime.slice(0, 16)}</small>
    </article>
  );
}
