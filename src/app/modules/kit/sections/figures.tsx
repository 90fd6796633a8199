import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Countdown, clockText } from '@/app/core/utils/countdown';
import { FilterBar } from '@/app/core/widgets/filter_bar';
import { IconGrid } from '@/app/core/widgets/icon_grid';
import { ProgressRing } from '@/app/core/widgets/progress_ring';
import { Stars } from '@/app/core/widgets/stars';
import { LoadingState } from '@/app/core/widgets/states';
import { SumBar } from '@/app/core/widgets/sum_bar';
import { Timeline } from '@/app/core/widgets/timeline';
import { toast } from '@/app/core/widgets/toast';
import { menuItems } from '@/app/modules/main_tab/mine_menu';
import { wait } from '@/platform/clock';
import css from '../kit_view.module.css';

export const title = '筛选、进度与结算';

const sellers = ['安心到家', '邻里家政', '蓝风清洁'].map((label, value) => ({ value, label }));
const orders = ['智能排序', '距离优先', '好评优先'].map((label, value) => ({ value, label }));
const went = [
  { title: '卖家同意退款', time: '今天 10:05' },
  { title: '买家发起了退款申请', time: '今天 09:12', note: '退款/未发货/￥25.00/与卖家协商一致' },
  { title: '已付款', time: '昨天 18:40' },
];

export default observer(function Figures() {
  const [seller, setSeller] = useState<number>();
  const [order, setOrder] = useState(1);
  const [isCheap, setCheap] = useState(false);
  const [isPaying, setPaying] = useState(false);
  const [countdown] = useState(() => new Countdown());
  useEffect(() => {
    countdown.start(3725);
    return countdown.stop;
  }, [countdown]);
  const pay = async () => {
    setPaying(true);
    await wait(2000);
    setPaying(false);
  };
  return (
    <div className={css.stack}>
      <div style={{ position: 'relative', height: 240, overflow: 'hidden', background: '#fff' }}>
        <FilterBar
          filters={[
            { name: '选择服务商', options: sellers, chosen: seller, onChoose: setSeller },
            { name: '排序', options: orders, chosen: order, onChoose: setOrder },
            { name: '价格', isOn: isCheap, onTap: () => setCheap(!isCheap) },
          ]}
        />
        <IconGrid items={menuItems.slice(0, 8)} columns={4} onTap={({ title }) => toast(title)} />
      </div>
      <div className={css.flow}>
        <ProgressRing part={0.86} size={84}>
          <b style={{ fontSize: 'var(--t-figure)' }}>86</b>
        </ProgressRing>
        <ProgressRing part={0} size={48} color="var(--orange)" />
        <Stars value={3.6} />
        <output className="num">{clockText(countdown.left)}</output>
      </div>
      <div className="card" style={{ padding: 16 }}>
        <Timeline steps={went} />
      </div>
      <div style={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 12, alignItems: 'start' }}>
        <div className="card">
          <LoadingState shape="detail" />
        </div>
        <div className="card">
          <LoadingState shape="form" />
        </div>
      </div>
      <SumBar sum={12345.6} note="已优惠 ¥10.00" text="立即支付" onTap={pay} loading={isPaying} />
    </div>
  );
});
