import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { typedPhoneNumber } from '@/app/core/utils/phone_number';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { TextField } from '@/app/core/widgets/element/text_field';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { PictureField } from '@/app/core/widgets/picture/picture_field';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { moneyText } from '@/app/data/models/order/my_order';
import css from '../../order.module.css';
import { HomeServiceRefundController } from '../controllers/home_service_refund_controller';

export const HomeServiceRefundView = observer(function HomeServiceRefundView() {
  const refund = useController(HomeServiceRefundController);
  const { order, refundMoney, isWaitingAccept } = refund;
  const amount =
    refundMoney.value === undefined
      ? refundMoney.error
        ? '获取失败'
        : '获取中'
      : `¥${moneyText(refundMoney.value)}`;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="申请退款" />
      <ScrollView className="grow" inert={refund.submit.isRunning}>
        <Block>
          <ProductSummary
            image={order.picture}
            title={order.displayProductName}
            notes={[order.specName, order.displayShopName]}
            price={`¥${order.displayMoney}`}
          />
        </Block>
        <Block>
          <BlockRow
            label="申请类型"
            value={refund.typeName || '请选择'}
            onTap={isWaitingAccept ? undefined : refund.showTypeSheet}
          />
        </Block>
        <Block title="申请原因">
          <TextField
            controller={refund.reason}
            hintText="请填写申请原因"
            label="申请原因"
            className={css.text}
            lines={3}
            maxLength={300}
          />
          <PictureField pictures={refund.pictures} />
        </Block>
        <Block>
          <BlockRow
            label="申请金额"
            value={amount}
            isPrice={refundMoney.value !== undefined}
            onTap={refundMoney.error ? refundMoney.refresh : undefined}
          />
          <BlockRow label="联系电话">
            <TextField
              controller={refund.phone}
              keyboardType="tel"
              onChanged={(text) => {
                refund.phone.text = typedPhoneNumber(text);
              }}
              hintText="请填写联系电话"
              label="联系电话"
              className={`num ${css.phone}`}
            />
          </BlockRow>
        </Block>
      </ScrollView>
      <BottomBtn text={refund.submit.isRunning ? '提交中...' : '提交申请'} onTap={refund.submit} />
    </div>
  );
});
