import { observer } from 'mobx-react-lite';
import { Block } from '@/app/core/widgets/block';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import arrow from '@/assets/images/arrow_right.svg?raw';
import pin from '@/assets/images/location_simple_blue.svg?raw';
import type { MallAddresses } from '../controllers/mall_addresses';
import css from './address_block.module.css';

interface Props {
  addresses: MallAddresses;
  /** The text while no address is chosen. */
  missing: string;
  onTap: () => void;
}

/** The address for an order. */
export const AddressBlock = observer(function AddressBlock({ addresses, missing, onTap }: Props) {
  const { chosen } = addresses;
  return (
    <Block>
      <LoadedView of={addresses.book} loading={<div className={`bone ${css.bone}`} />}>
        {() => (
          <button type="button" className={`press ${css.to}`} onClick={onTap}>
            <Icon svg={pin} size={22} color="var(--teal)" />
            <b className="cut-2">{chosen?.fullAddress ?? missing}</b>
            <Icon svg={arrow} size={16} />
            {chosen && (
              <span className={css.whom}>
                {[
                  ['门牌号', chosen.houseCode || '未选择'],
                  ['联系人', chosen.who],
                  ['联系电话', chosen.phone || '未选择'],
                ].map(([label, value]) => (
                  <span key={label}>
                    <i>{label}</i>
                    <span className="num cut">{value}</span>
                  </span>
                ))}
              </span>
            )}
          </button>
        )}
      </LoadedView>
    </Block>
  );
});
