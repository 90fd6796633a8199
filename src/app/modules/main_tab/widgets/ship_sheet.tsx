import { observer } from 'mobx-react-lite';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { TextField } from '@/app/core/widgets/element/text_field';
import { PickerSheet } from '@/app/core/widgets/picker_sheet';
import { PictureField } from '@/app/core/widgets/picture/picture_field';
import type { Shipment } from '../controllers/shipment';
import css from '../views/sales.module.css';
import { Receiver } from './receiver';

/** Asks how a sold item got to its buyer. Resolves to true once that is saved. */
export async function askShipment(shipment: Shipment): Promise<boolean> {
  const way = await nav.sheet<'handed over' | 'mailed'>((close) => (
    <ShipSheet shipment={shipment} close={close} />
  ));
  if (way !== 'mailed') return way !== undefined;
  return (await nav.push('/mine/sold-orders/shipped', { shipment })) === true;
}

interface Props {
  shipment: Shipment;
  close: Close<'handed over' | 'mailed'>;
}

const ShipSheet = observer(function ShipSheet({ shipment, close }: Props) {
  const { shipmentRemarkController, shipmentImages, submitShipment } = shipment;
  const { isMailed, receiver } = shipment.order;
  return (
    <PickerSheet
      title={isMailed ? '去发货' : '该笔订单无需邮寄'}
      fitsContent
      footer={
        <footer className={css.ways}>
          <PrimaryBtn text="我已寄出" size="big" look="quiet" onTap={() => close('mailed')} />
          <PrimaryBtn
            text="确认发货"
            size="big"
            loading={submitShipment.isRunning}
            onTap={async () => (await submitShipment(false)) && close('handed over')}
          />
        </footer>
      }
    >
      <div className={css.proof}>
        {isMailed && receiver && <Receiver address={receiver} />}
        <p>为避免交易纠纷，请提供交易相关凭证（选填）</p>
        <TextField
          controller={shipmentRemarkController}
          hintText="可备注卡号/卡密/取货码等交易信息"
          label="备注"
          lines={2}
        />
        <PictureField pictures={shipmentImages} />
      </div>
    </PickerSheet>
  );
});
