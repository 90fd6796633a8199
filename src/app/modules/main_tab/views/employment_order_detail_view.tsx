import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { copyText, searchOnMap } from '@/app/core/utils/outside_apps';
import { Block } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FactButton, Facts } from '@/app/core/widgets/goods/facts';
import { OrderFoot, type OrderMark, OrderStatus } from '@/app/core/widgets/goods/order_status';
import { OrderSteps } from '@/app/core/widgets/goods/order_steps';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { PictureGrid } from '@/app/core/widgets/picture/picture_grid';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { LoadingState } from '@/app/core/widgets/states';
import { FootBar } from '@/app/core/widgets/sum_bar';
import type { EmploymentReceivedOrderModel } from '@/app/data/models/employment/received_order';
import { orderStatuses } from '@/app/data/models/order/my_order';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import phone from '@/assets/images/icon_red_phone.svg?raw';
import { EmploymentOrderDetailController } from '../controllers/employment_order_detail_controller';
import { canWork, WorkerButtons } from '../widgets/worker_buttons';
import css from './sales.module.css';

export const EmploymentOrderDetailView = observer(function EmploymentOrderDetailView() {
  const { gig, worker, employerButtons, run, isEmployer } = useController(EmploymentOrderDetailController);
  const { value: order } = gig;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="订单详情" />
      <ScrollView className="grow" onRefresh={gig.refresh}>
        <LoadedView
          of={gig}
          loading={<LoadingState shape="cards" />}
          errorTexts={{ title: '订单详情加载失败', retryText: '重新加载' }}
        >
          {(value) => (
            <Detail gig={value} isEmployer={isEmployer} onCall={() => worker.run(value, '联系客户')} />
          )}
        </LoadedView>
      </ScrollView>
      <OrderFoot buttons={employerButtons} onButton={run} />
      {!isEmployer && order && canWork(order) && (
        <FootBar>
          <WorkerButtons gig={order} actions={worker} />
        </FootBar>
      )}
    </div>
  );
});

const { employment: job } = orderStatuses;
const steps = ['已支付', '已接单', '已完工', '已完成'];
const reached: Record<number, number> = {
  [job.paid]: 1,
  [job.accepted]: 2,
  [job.finished]: 3,
  [job.confirmed]: 4,
  [job.settled]: 4,
};

function hintOf(
  { order: { orderStatus }, hasStartedService }: EmploymentReceivedOrderModel,
  isEmployer: boolean,
): string {
  const [employer = '请查看订单服务信息', worker = employer] =
    {
      [job.unpaid]: ['请完成支付，支付后订单将进入待接单状态'],
      [job.paid]: ['正在等待服务人员接单', '客户正在等待您确认接单'],
      [job.accepted]: hasStartedService
        ? ['服务人员正在进行本次服务', '服务完成后请拍照提交完工']
        : ['服务人员已接单，等待开始服务', '请先拍照记录现场并开始服务'],
      [job.finished]: ['服务人员已提交完工，请及时确认', '已提交完工，等待客户确认'],
      [job.confirmed]: ['本次服务已经顺利完成'],
      [job.settled]: ['订单费用已经结算完成'],
      [job.cancelled]: ['本订单已取消'],
    }[orderStatus] ?? [];
  return isEmployer ? employer : worker;
}

const marks: Record<number, OrderMark> = {
  [job.paid]: 'bell',
  [job.accepted]: 'tool',
  [job.finished]: 'done',
  [job.confirmed]: 'done',
  [job.settled]: 'done',
  [job.cancelled]: 'ended',
};

interface Props {
  gig: EmploymentReceivedOrderModel;
  isEmployer: boolean;
  onCall: () => void;
}

function Detail({ gig, isEmployer, onCall }: Props) {
  const { order, cancelReason } = gig;
  const all: [string, string][] = [
    ['开工', gig.startImage],
    ['完工', gig.completeImage],
  ];
  const photos = all.filter(([, url]) => url);
  const { orderStatus, addressName, addressPhone, memberAddress, orderCode } = order;
  return (
    <>
      <OrderStatus
        status={gig.statusText}
        mark={marks[orderStatus] ?? 'receipt'}
        hint={hintOf(gig, isEmployer)}
      />
      {orderStatus !== job.cancelled && (
        <Block title="订单进度">
          <OrderSteps steps={steps} reached={reached[orderStatus] ?? 0} />
        </Block>
      )}
      <Block title={isEmployer ? '联系信息' : '客户信息'}>
        <div className={css.person}>
          <i>{[...addressName][0] ?? '客'}</i>
          <p className="grow">
            <b className="cut">{addressName || '服务客户'}</b>
            <span className="num">{addressPhone || '暂无联系电话'}</span>
          </p>
          <button
            type="button"
            className="press reach"
            aria-label="查看服务地址"
            onClick={() => searchOnMap(memberAddress)}
          >
            <Icon svg={pin} color="var(--teal)" />
          </button>
          {!isEmployer && (
            <button type="button" className="press reach" aria-label="联系客户" onClick={onCall}>
              <Icon svg={phone} color="var(--teal)" />
            </button>
          )}
        </div>
      </Block>
      <Block title="服务信息">
        <Facts
          lines={[
            ['服务项目', <b key="name">{order.displayProductName}</b>],
            ['预约时间', order.deliveryTime.slice(0, 16) || '--'],
            ['服务地址', memberAddress || '--'],
            ['订单数量', gig.quantity],
            ['需求备注', order.remark || '无'],
            ['完工说明', gig.workerRemark],
          ]}
        />
      </Block>
      {photos.length > 0 && (
        <Block title="现场照片">
          <PictureGrid pictures={photos.map(([, url]) => url)} labels={photos.map(([label]) => label)} />
        </Block>
      )}
      <Block title="费用明细">
        <Facts
          lines={[
            ['服务单价', gig.unitPriceText || '--'],
            ['服务数量', `× ${order.orderNum}`],
            [
              '订单金额',
              <b key="sum" className={css.sum}>
                {gig.sum}
              </b>,
            ],
          ]}
        />
      </Block>
      <Block title="订单信息">
        <Facts
          lines={[
            [
              '订单编号',
              orderCode || '--',
              orderCode && <FactButton key="copy" text="复制" onTap={() => copyText(orderCode)} />,
            ],
            ['支付流水', gig.payOrderNo],
            ['支付方式', gig.paymentMethodText],
            ['下单时间', order.createTime || '--'],
            ['支付时间', gig.payTime],
            ['接单时间', gig.acceptTime],
            ['开工时间', gig.startTime],
            ['完工时间', gig.completeTime],
            ['确认时间', gig.confirmTime],
            ['结算时间', gig.settleTime],
            ['取消时间', gig.cancelTime],
            ['最近更新', order.updateTime],
          ]}
        />
      </Block>
      {cancelReason && (
        <Block title={orderStatus === job.cancelled ? '取消原因' : '返工原因'}>
          <p className={css.reason}>{cancelReason}</p>
        </Block>
      )}
    </>
  );
}
