import { observer } from 'mobx-react-lite';
import { useEntry } from '@/app/core/navigation/use_controller';
import { Block } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import arrow from '@/assets/images/arrow_right.svg?raw';
import { Receiver } from '../widgets/receiver';
import css from './sales.module.css';

/** Asks for the sender's address, the courier and the tracking number of a sold item. */
export const SoldOrderShippedView = observer(function SoldOrderShippedView() {
  const entry = useEntry<'/mine/sold-orders/shipped'>();
  const { shipment } = entry.args;
  const { order, shippedAddress, shippedExpressCompany, trackingNumberController, submitShipment } = shipment;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="我已寄出" />
      <ScrollView className="grow">
        {order.receiver && (
          <Block title="收货信息">
            <Receiver address={order.receiver} />
          </Block>
        )}
        <p className={css.hint}>为了保证交易安全，请确认您的邮寄信息</p>
        <Block>
          <button type="button" className={`press ${css.from}`} onClick={shipment.selectShippedAddress}>
            <i>寄</i>
            {shippedAddress?.doorText ? (
              <span className="grow">
                <b>{shippedAddress.doorText}</b>
                <small className="num cut">{`${shippedAddress.name}  ${shippedAddress.phone}`}</small>
              </span>
            ) : (
              <span className="grow">请选择邮寄地址</span>
            )}
            <Icon svg={arrow} size={16} />
          </button>
        </Block>
        <Block>
          <FormRow
            label="快递单号"
            controller={trackingNumberController}
            hintText="请输入快递单号"
            maxLength={30}
          />
          <FormRow label="快递公司" value={shippedExpressCompany} onTap={shipment.chooseCompany} />
        </Block>
      </ScrollView>
      <BottomBtn
        text="确定修改"
        loading={submitShipment.isRunning}
        onTap={async () => (await submitShipment(true)) && entry.close(true)}
      />
    </div>
  );
});
