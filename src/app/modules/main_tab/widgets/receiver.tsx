import { copyText } from '@/app/core/utils/outside_apps';
import { FactButton, Facts } from '@/app/core/widgets/goods/facts';
import type { AddressModel } from '@/app/data/models/address_model';

/** To whom a sold thing goes, to write on the parcel. */
export const Receiver = ({ address: { name, phone, doorText } }: { address: AddressModel }) => (
  <Facts
    lines={[
      [
        '收货人',
        `${name} ${phone}`,
        <FactButton key="copy" text="复制" onTap={() => copyText(`${name} ${phone} ${doorText}`)} />,
      ],
      ['收货地址', doorText],
    ]}
  />
);
