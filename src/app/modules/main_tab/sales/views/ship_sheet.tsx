import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { TextField } from '@/app/core/widgets/element/text_field';
import { PickerSheet } from '@/app/core/widgets/picker_sheet';
import { PictureField } from '@/app/core/widgets/picture/picture_field';
import type { SoldOrderModel } from '@/app/data/models/order/sold_order';
import { Shipment } from '../controllers/shipment';
import css from './sales.module.css';

/** Asks how a sold thing was handed over; completes with true when that is settled. */
export async function askShipment(order: SoldOrderModel): Promise<boolean> {
  const mailed = await nav.sheet<Shipment | true>((close) => <ShipSheet order={order} close={close} />);
  if (!(mailed instanceof Shipment)) return mailed === true;
  return (await nav.push('/mine/sold-orders/shipped', { shipment: mailed })) === true;
}

interface Props {
  order: SoldOrderModel;
  close: Close<Shipment | true>;
}

const ShipSheet = observer(function ShipSheet({ order, close }: Props) {
  const [shipment] = useState(() => new Shipment(order));
  const { remark, pictures, send } = shipment;
  return (
    <PickerSheet
      title="该笔订单无需邮寄"
      fits
      footer={
        <footer className={css.ways}>
          <PrimaryBtn text="我已寄出" size="big" primary="gray" onTap={() => close(shipment)} />
          <PrimaryBtn
            text="确认发货"
            size="big"
            loading={send.isRunning}
            onTap={async () => (await send(false)) && close(true)}
          />
        </footer>
      }
    >
      <div className={css.proof}>
        <p>为避免交易纠纷，请提供交易相关凭证（选填）</p>
        <TextField
          controller={remark}
          hintText="可备注卡号/卡密/取货码等交易信息"
          label="备注"
          lines={2}
          maxLength={200}
        />
        <PictureField pictures={pictures} />
      </div>
    </PickerSheet>
  );
});
