import { observer } from 'mobx-react-lite';
import { searchOnMap } from '@/app/core/utils/outside_apps';
import { Icon } from '@/app/core/widgets/icon';
import type { EmploymentReceivedOrderModel } from '@/app/data/models/employment/received_order';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import phone from '@/assets/images/icon_red_phone.svg?raw';
import type { EmploymentActions } from '../controllers/employment_actions';
import css from './gig_tile.module.css';
import { WorkerButtons } from './worker_buttons';

interface Props {
  gig: EmploymentReceivedOrderModel;
  /** From 0. */
  place: number;
  actions: EmploymentActions;
  onTap: () => void;
}

/** An ordered job in a list, with its customer, its details and the worker's buttons. */
export const GigTile = observer(function GigTile({ gig, place, actions, onTap }: Props) {
  const { order, unitPriceText } = gig;
  const { addressName, addressPhone, memberAddress, displayProductName: title } = order;
  const facts: [label: string, value: string][] = [
    ['服务项目', title],
    ['预约时间', order.deliveryTime.slice(0, 16)],
    ['服务地址', memberAddress],
    ['订单信息', `共${gig.quantity}${unitPriceText && `，单价${unitPriceText}`}`],
    ['订单备注', order.remark],
  ];
  return (
    <article className={css.tile} aria-label={title}>
      <button type="button" className={`press ${css.surface}`} aria-label={`查看${title}`} onClick={onTap} />
      <header className="num">
        # {String(place + 1).padStart(2, '0')}
        <span>{gig.statusText}</span>
      </header>
      <div className={css.customer}>
        <p className="grow">
          <b className="cut">{addressName || '服务客户'}</b>
          {addressPhone && <span className="num">{addressPhone}</span>}
        </p>
        <button
          type="button"
          className="press reach"
          aria-label="查看服务地址"
          onClick={() => searchOnMap(memberAddress)}
        >
          <Icon svg={pin} color="var(--teal)" />
        </button>
        <button
          type="button"
          className="press reach"
          aria-label="联系客户"
          onClick={() => actions.run(gig, '联系客户')}
        >
          <Icon svg={phone} color="var(--teal)" />
        </button>
      </div>
      <dl>
        {facts
          .filter(([, value]) => value)
          .map(([label, value]) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd className="num" data-soon={label === '预约时间' || undefined}>
                {value}
              </dd>
            </div>
          ))}
      </dl>
      <footer>
        <p className="num">
          实收<b>{gig.sum}</b>
        </p>
        <WorkerButtons gig={gig} actions={actions} size="low" />
      </footer>
      {order.orderCode && <small className="num cut">订单编号：{order.orderCode}</small>}
    </article>
  );
});
