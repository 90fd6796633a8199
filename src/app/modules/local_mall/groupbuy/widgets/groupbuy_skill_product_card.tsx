import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { yuanText } from '@/app/core/payment/money';
import { Countdown, clockText } from '@/app/core/utils/countdown';
import { readDate } from '@/app/core/utils/readers';
import type { GroupbuyModel } from '@/app/data/models/groupbuy/groupbuy';
import sale from '@/assets/images/community_groupbuy_sale.webp';
import { clock } from '@/platform/clock';
import { DealRow } from './deal_row';
import { displayDistance } from './display_distance';
import css from './groupbuy_skill_product_card.module.css';

/** A flash sale (秒杀), with the time until it ends. */
export const GroupbuySkillProductCard = observer(function GroupbuySkillProductCard({
  product,
}: {
  product: GroupbuyModel;
}) {
  const { usualYuan, arrivalDateStr, sales, displayStoreName, endTime } = product;
  return (
    <DealRow
      product={product}
      action="查看秒杀商品"
      size={88}
      notes={[`预计到达时间：${arrivalDateStr}`]}
      oldPrice={usualYuan > 0 ? yuanText(Math.round(usualYuan * 100)) : ''}
      buy="马上抢"
      head={
        <header className={css.head}>
          <b className="grow cut">{displayStoreName || '自提点名称'}</b>
          <CountdownStatus endTime={endTime} />
          {displayDistance(product)}
        </header>
      }
      foot={
        <footer className={css.sold}>
          <img src={sale} alt="" />
          已售{sales < 10_000 ? sales : `${Math.floor(sales / 10_000)}万+`}份
        </footer>
      }
    />
  );
});

const CountdownStatus = observer(function CountdownStatus({ endTime }: { endTime: string }) {
  const [countdown] = useState(() => new Countdown());
  useEffect(() => {
    const end = readDate(endTime);
    if (end) countdown.start((end.getTime() - clock.now()) / 1000);
    return countdown.stop;
  }, [countdown, endTime]);
  return (
    <span className={css.clock}>
      <span>{countdown.left > 0 ? '距结束' : '已结束'}</span>
      {countdown.left > 0 && <span className="num">{clockText(countdown.left)}</span>}
    </span>
  );
});
