import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { TextField } from '@/app/core/widgets/element/text_field';
import { OrderFoot, OrderStatus } from '@/app/core/widgets/goods/order_status';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { SampleNote } from '@/app/core/widgets/page_note';
import { PictureField } from '@/app/core/widgets/picture/picture_field';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { Stars } from '@/app/core/widgets/stars';
import { Switch } from '@/app/core/widgets/switch';
import { DemoOrderController } from '../controllers/demo_order_controller';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import css from './demo_order_pages.module.css';

interface FrameProps {
  title: string;
  footer: ReactNode;
  /** Shown above the order. */
  top?: ReactNode;
  children: ReactNode;
}

/** The layout of these pages, which all show the sample order. */
const Frame = ({ title, footer, top, children }: FrameProps) => {
  const { order } = useController(DemoOrderController);
  const { product, label, createTime, quantity, amount } = order;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={title} />
      <ScrollView className="grow">
        <SampleNote />
        {top}
        <Block title="澄屿坊家用" action={<span className={css.state}>{label}</span>}>
          <ProductSummary
            image={product.image}
            title={product.title}
            notes={[product.price]}
            price={`¥${amount}`}
            count={`X${quantity}`}
          />
          <p className={`num ${css.times}`}>
            <span>预约时间:12月6日8:00</span>
            {createTime}
          </p>
        </Block>
        {children}
      </ScrollView>
      {footer}
    </div>
  );
};

export const MallOrderDetailPage = observer(function MallOrderDetailPage() {
  const { order, handleOrderAction } = useController(DemoOrderController);
  const { chosen } = useController(LocalMallLogic).addresses;
  const buttons = order.actions.flatMap((text, i) =>
    text ? [{ text, look: i ? ('main' as const) : undefined }] : [],
  );
  const top = (
    <>
      <OrderStatus status={order.title} mark="receipt" />
      <Block>
        <BlockRow
          label={chosen?.who ?? '暂无地址'}
          note={chosen ? `${chosen.phone} ${chosen.fullAddress}` : '请选择服务地址'}
        />
      </Block>
    </>
  );
  const footer = <OrderFoot buttons={buttons} onButton={handleOrderAction} />;
  return (
    <Frame title="订单详情" top={top} footer={footer}>
      <Block>
        <BlockRow label="订单编号" value={order.number} />
        <BlockRow label="下单时间" value={order.createTime} />
        <BlockRow label="预约时间" value={order.serviceTime} />
        <BlockRow label="支付方式" value="账号支付" />
      </Block>
    </Frame>
  );
});

export const MallRefundPage = observer(function MallRefundPage() {
  const page = useController(DemoOrderController);
  const submit = <BottomBtn text="提交退款" onTap={page.submitRefund} />;
  return (
    <Frame title="申请退款" footer={submit}>
      <Block>
        <BlockRow label="售后类型" value={page.refundType} onTap={page.showAfterSaleType} />
        <BlockRow label="退款金额" value={`¥${page.order.amount}`} isPrice />
      </Block>
      <Block>
        <TextField
          controller={page.refundReason}
          hintText="请填写退款原因"
          lines={4}
          maxLength={200}
          className={css.text}
        />
        <PictureField pictures={page.refundPictures} />
      </Block>
    </Frame>
  );
});

export const MallCommentPage = observer(function MallCommentPage() {
  const page = useController(DemoOrderController);
  const submit = <BottomBtn text="提交评价" onTap={page.submitComment} />;
  return (
    <Frame title="评价" footer={submit}>
      <Block>
        <BlockRow label="服务评分">
          <Stars value={page.stars} size={24} onChange={page.rate} />
        </BlockRow>
      </Block>
      <Block>
        <TextField
          controller={page.comment}
          hintText="服务满意吗？写下你的评价吧"
          lines={5}
          maxLength={500}
          className={css.text}
        />
        <PictureField pictures={page.commentPictures} />
      </Block>
      <Block>
        <BlockRow label="匿名评价">
          <Switch label="匿名评价" checked={page.isAnonymous} onChange={page.hideName} />
        </BlockRow>
      </Block>
    </Frame>
  );
});
