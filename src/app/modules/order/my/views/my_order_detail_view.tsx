import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { clockText } from '@/app/core/utils/countdown';
import { copyText, dial } from '@/app/core/utils/outside_apps';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Block, Fact } from '@/app/core/widgets/goods/block';
import { Bought } from '@/app/core/widgets/goods/bought';
import { FactButton, type FactLine, Facts } from '@/app/core/widgets/goods/facts';
import { OrderFoot, type OrderMark, OrderStand } from '@/app/core/widgets/goods/order_stand';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import css from '../../order.module.css';
import { MyOrderDetailController } from '../controllers/my_order_detail_controller';
import { buildDisplayInfo } from '../my_order_display_info';
import { CouponCodes } from '../widgets/coupon_codes';

export const MyOrderDetailView = observer(function MyOrderDetailView() {
  const { order, actions } = useController(MyOrderDetailController);
  const run = (text: string) => order.value && actions.handleAction(order.value, text);
  const { buttons = [] } = order.value ? buildDisplayInfo(order.value) : {};
  const isUnpaid = order.value?.businessType === 'homeService' && order.value.orderStatus === 1;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="订单详情" />
      <ScrollView className="grow" onRefresh={order.refresh}>
        <LoadedView of={order}>{(value) => <Detail order={value} onButton={run} />}</LoadedView>
      </ScrollView>
      {/* The codes are on the page already. */}
      <OrderFoot
        buttons={buttons.filter(({ text }) => text !== '查看券码')}
        onButton={run}
        note={isUnpaid && <ToPay />}
      />
    </div>
  );
});

const ToPay = observer(function ToPay() {
  const { left } = useController(MyOrderDetailController).toPay;
  if (left === 0) return '支付超时';
  return (
    <>
      距离支付结束
      <b className="num">{clockText(left)}</b>
    </>
  );
});

interface DetailProps {
  order: MyOrderModel;
  onButton: (text: string) => void;
}

function Detail({ order, onButton }: DetailProps) {
  const {
    businessType,
    orderStatus,
    displayShopName,
    address,
    buildName,
    tenantPhone,
    sonList,
    displayMoney,
  } = order;
  const isMall = businessType === 'mall';
  const display = buildDisplayInfo(order);
  const isToUse = isMall && orderStatus === 2;
  const isUsed = isMall && (orderStatus === 3 || orderStatus === 7);
  const hours = [order.startTime, order.endTime].filter(Boolean).join('-');
  return (
    <>
      <OrderStand status={display.statusText || '订单详情'} mark={marks[orderStatus]} hint={hintOf(order)} />
      {(isToUse || isUsed) && (
        <Block
          title="券码信息"
          action={order.couponCodeValues.length > 1 && `共 ${order.couponCodeValues.length} 张`}
        >
          <CouponCodes order={order} isUsed={isUsed}>
            {isToUse && (
              <button type="button" className="btn low quiet" onClick={() => onButton('申请退款')}>
                申请退款
              </button>
            )}
          </CouponCodes>
        </Block>
      )}
      <Block>
        <Bought
          image={order.picture}
          title={order.displayProductName}
          notes={isMall ? [hours && `可消费时间：${hours}`] : [order.specName, workerOf(order)]}
          price={`¥${displayMoney}`}
          count={`x${order.orderNum || 1}`}
        />
        <Fact
          label={displayShopName}
          note={[buildName, address].filter(Boolean).join(' ')}
          value={tenantPhone && '联系商家'}
          onTap={tenantPhone ? () => dial(tenantPhone) : undefined}
        />
      </Block>
      {sonList.length > 0 && (
        <Block title="商品清单">
          <Facts
            lines={sonList.map(({ sonName, sonNum, sonPrice }) => [
              sonName,
              `x${sonNum || 1}${sonPrice && `　¥${sonPrice}`}`,
            ])}
          />
        </Block>
      )}
      <Block title="订单信息" className={css.last}>
        <Facts lines={isMall ? mallFacts(order) : serviceFacts(order)} />
      </Block>
    </>
  );
}

/** The states of both businesses that aren't as they should be, or not yet. */
const marks: Record<number, OrderMark> = {
  1: 'waiting',
  4: 'waiting',
  6: 'ended',
  12: 'ended',
  13: 'ended',
};

const hints: Record<MyOrderModel['businessType'], Record<number, string>> = {
  mall: { 2: '到店后向商家出示券码', 3: '说说这次体验怎么样', 8: '款项将原路退回' },
  homeService: {
    2: '商家确认后，服务人员会按时上门',
    3: '说说这次服务怎么样',
    4: '商家同意后24小时内到账',
    8: '款项将原路退回',
    11: '服务完成后请确认',
  },
  employment: {},
  secondHand: {},
};
const hintOf = ({ businessType, orderStatus, createTime }: MyOrderModel) =>
  hints[businessType][orderStatus] ?? (createTime && `下单时间 ${createTime.slice(0, 16)}`);

const workerOf = ({ employeeName, employeeAge }: MyOrderModel) =>
  [employeeName, employeeAge > 0 && `从业${employeeAge}年`].filter(Boolean).join(' ');

const code = ({ orderCode }: MyOrderModel): FactLine => [
  '订单编号',
  orderCode,
  <FactButton key="copy" text="复制" onTap={() => copyText(orderCode, '订单编号已复制到剪切板')} />,
];
const place = ({ memberAddress, houseCode }: MyOrderModel) =>
  memberAddress.includes(houseCode) ? memberAddress : memberAddress + houseCode;

const mallFacts = (order: MyOrderModel): FactLine[] => [
  code(order),
  ['手机号', order.memberPhone],
  ['下单时间', order.createTime],
  ['有效期', order.validTime],
  ['订单数量', order.orderNum],
  ['总价', `${order.displayMoney}元`],
  ...(order.hasAddress === 1
    ? ([
        ['收货地址', place(order)],
        ['联系人', `${order.addressName}  ${order.addressPhone}`],
      ] satisfies FactLine[])
    : []),
];

function serviceFacts(order: MyOrderModel): FactLine[] {
  const { orderStatus, memo, rejectRefundContent } = order;
  const isUnpaid = [1, 6, 8].includes(orderStatus);
  return [
    code(order),
    ['预约时间', order.deliveryTime.slice(0, 16) || '--'],
    ['服务地址', place(order)],
    ['联系人', `${order.addressName || order.memberName}  ${order.addressPhone || order.memberPhone}`],
    ['订单备注', order.remark || '无'],
    [orderStatus === 12 ? '拒接原因' : '拒绝原因', (orderStatus === 13 && rejectRefundContent) || memo],
    ['实付金额', `${isUnpaid ? 0 : order.displayMoney}元`],
  ];
}
