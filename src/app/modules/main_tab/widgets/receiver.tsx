import { copyText } from '@/app/core/utils/outside_apps';
import { FactButton, Facts } from '@/app/core/widgets/goods/facts';
import type { AddressModel } from '@/app/data/models/address_model';

/** The buyer's name and address, with a button that copies them. */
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
