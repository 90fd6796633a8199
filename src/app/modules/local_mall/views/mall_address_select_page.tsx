import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { Block } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { RadioIcon } from '@/app/core/widgets/list_row/radio_icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import type { AddressModel } from '@/app/data/models/address_model';
import pin from '@/assets/images/location_simple_blue.svg?raw';
import pen from '@/assets/images/pen.svg?raw';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { mallTracker } from '../local_mall_behavior_tracker';
import css from './mall_address_select_page.module.css';

export const MallAddressSelectPage = observer(function MallAddressSelectPage() {
  const { addresses } = useController(LocalMallLogic);
  const { book, goAddConfirmAddress } = addresses;
  useEffect(() => {
    // The addresses may have been changed outside the mall, as when buying a used thing.
    if (book.value) book.refresh();
  }, [book]);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title="我的地址"
        actions={
          <button type="button" onClick={goAddConfirmAddress}>
            新增地址
          </button>
        }
      />
      <ScrollView className="grow" onRefresh={book.refresh}>
        <LoadedView of={book} loading={<LoadingState shape="cards" rows={3} />}>
          {(all) =>
            all.length === 0 ? (
              <EmptyState text="暂无地址">
                <button type="button" className="btn low" onClick={goAddConfirmAddress}>
                  新增地址
                </button>
              </EmptyState>
            ) : (
              <>
                <h2 className={css.head}>
                  <Icon svg={pin} color="var(--teal)" />
                  我的收货地址
                </h2>
                {all.map((address) => (
                  <AddressItem key={String(address.id)} address={address} />
                ))}
              </>
            )
          }
        </LoadedView>
      </ScrollView>
    </div>
  );
});

const AddressItem = observer(function AddressItem({ address }: { address: AddressModel }) {
  const entry = useEntry();
  const { addresses } = useController(LocalMallLogic);
  const { fullAddress, who, phone, isDefault } = address;
  const choose = () => {
    // Sellers also choose here where they send a parcel from.
    if (!entry.arg('selectMode'))
      mallTracker.recordClick('选择服务地址', { id: address.id, name: address.address });
    addresses.selectConfirmOrderAddress(address);
    entry.close(address);
  };
  return (
    <Block className={css.item}>
      <div className={css.top}>
        <button type="button" className="grow" onClick={choose}>
          <b className="cut-2">{fullAddress}</b>
          <span className="num">
            {who} {phone}
          </span>
        </button>
        <button
          type="button"
          className="reach"
          aria-label="编辑地址"
          onClick={() => addresses.editConfirmAddress(address)}
        >
          <Icon svg={pen} size={20} />
        </button>
      </div>
      <footer>
        <button
          type="button"
          className="reach"
          aria-pressed={isDefault}
          onClick={() => addresses.setDefaultConfirmAddress(address)}
        >
          <RadioIcon selected={isDefault} showUnchecked />
          默认地址
        </button>
        <button
          type="button"
          className="btn mini quiet"
          data-deliberate
          onClick={() => addresses.deleteConfirmAddress(address)}
        >
          删除地址
        </button>
      </footer>
    </Block>
  );
});
