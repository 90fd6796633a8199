import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { typedPhoneNumber } from '@/app/core/utils/phone_number';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { RadioIcon } from '@/app/core/widgets/list_row/radio_icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { AddressInfoController } from '../controllers/address_info_controller';
import css from './address_info_view.module.css';

export const AddressInfoView = observer(function AddressInfoView() {
  const form = useController(AddressInfoController);
  const { addressInfo, isNew, texts, setIsDefault, choosePlace, saveAddress } = form;
  const { poiName, address: street } = addressInfo;
  // The estate's name is shown, too, unless the street address contains it.
  const place = street.includes(poiName) ? street : `${poiName} ${street}`;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={isNew ? '添加地址' : '编辑地址'} />
      <ScrollView className="grow">
        <button
          type="button"
          className={`press ${css.card} ${css.usual}`}
          aria-pressed={addressInfo.isDefault}
          onClick={() => setIsDefault(!addressInfo.isDefault)}
        >
          <RadioIcon selected={addressInfo.isDefault} showUnchecked />
          默认地址
        </button>
        <section className={css.card}>
          <FormRow label="联系人" controller={texts.name} hintText="请输入联系人姓名" maxLength={10} />
          <FormRow
            label="联系电话"
            controller={texts.phone}
            hintText="请输入联系电话"
            keyboardType="tel"
            onChanged={(text) => {
              texts.phone.text = typedPhoneNumber(text);
            }}
          />
          <FormRow label="联系地址" value={place} hintText="请选择收货地址" onTap={choosePlace} />
          <FormRow label="详细地址" controller={texts.houseCode} hintText="请输入详细地址" maxLength={30} />
        </section>
      </ScrollView>
      <BottomBtn text="保存" onTap={saveAddress} />
    </div>
  );
});
