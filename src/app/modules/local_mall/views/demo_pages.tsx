import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { beans } from '@/app/core/utils/point_names';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { SampleNote } from '@/app/core/widgets/page_note';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import { toast } from '@/app/core/widgets/toast';
import person from '@/assets/images/health_tab_mine_s.svg?raw';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import css from './mall.module.css';

const nothing = (title: string, text: string) => () => (
  <div className={`screen ${css.page}`}>
    <CommonAppBar title={title} />
    <EmptyState text={text} />
  </div>
);

export const MallRecentGroupPage = nothing('最近团购', '暂无团购');
export const MallMessagesPage = nothing('团购消息', '暂无消息');
export const MallOrderManagePage = nothing('订单管理', '暂无订单');

const tabs = ['全部', '待付款', '待使用', '待评价', '退款'];

/** Always empty: the mall's orders are on the page of all orders, to which the button leads. */
export const MallMyOrderPage = () => {
  const [tab, setTab] = useState(Number(useEntry().arg('tab') ?? 0));
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="我的订单" />
      <Tabs words={tabs} chosen={tab} onChoose={setTab}>
        {() => (
          <EmptyState text="暂无订单">
            <button
              type="button"
              className="btn low"
              onClick={() => nav.push('/order/my', { business: 'mall' })}
            >
              去订单中心看看
            </button>
          </EmptyState>
        )}
      </Tabs>
    </div>
  );
};

const ways = {
  我的订单: '/mall/my-order',
  团购消息: '/mall/messages',
  最近团购: '/mall/recent-group',
  订单管理: '/mall/order-manage',
};

export const MallProfilePage = () => (
  <div className={`screen ${css.page}`}>
    <CommonAppBar title="个人中心" />
    <SampleNote what="资料" />
    <Block className={css.person}>
      <Icon svg={person} color="#fff" />
      <div>
        <b>澄屿坊用户</b>
        <p>{beans} 1000</p>
      </div>
    </Block>
    <Block>
      {Object.entries(ways).map(([label, route]) => (
        <BlockRow key={route} label={label} onTap={() => nav.push(route)} />
      ))}
    </Block>
  </div>
);

/** Shows an example, like the pages of the sample orders. */
export const MallPickerSelectPage = () => (
  <div className={`screen ${css.page}`}>
    <CommonAppBar title="选择提货人" />
    <ScrollView className="grow">
      <SampleNote />
      <Block>
        <BlockRow label="李小禾" note="13800000000" value="默认" />
      </Block>
    </ScrollView>
    <BottomBtn text="新增提货人" onTap={() => toast('已新增')} />
  </div>
);

export const MallPickupPointPage = observer(function MallPickupPointPage() {
  const entry = useEntry();
  const { addresses } = useController(LocalMallLogic);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="选择自提点" />
      <ScrollView className="grow">
        <LoadedView of={addresses.book}>
          {(all) => (
            <Block>
              {all.map((address) => (
                <BlockRow
                  key={String(address.id)}
                  label={address.who}
                  note={address.fullAddress}
                  value={address === addresses.chosen ? '已选' : ''}
                  onTap={() => {
                    addresses.selectConfirmOrderAddress(address);
                    entry.close();
                  }}
                />
              ))}
              {all.length === 0 && <EmptyState text="暂无地址" />}
            </Block>
          )}
        </LoadedView>
      </ScrollView>
    </div>
  );
});
