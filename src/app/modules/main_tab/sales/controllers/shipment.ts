import { makeAutoObservable, observableRef } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import { once } from '@/app/core/utils/once';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { askOption } from '@/app/core/widgets/option_sheet';
import { PictureList } from '@/app/core/widgets/picture/picture_list';
import { toast } from '@/app/core/widgets/toast';
import type { AddressModel } from '@/app/data/models/address_model';
import type { SoldOrderModel } from '@/app/data/models/order/sold_order';
import { getDefaultAddress } from '@/app/data/providers/address';
import { updateSecondhOrderShipment } from '@/app/data/providers/secondh';

const companies = ['顺丰快递', '圆通快递', '中通快递', '韵达快递', '申通快递'];

/** How a sold thing gets to its buyer: handed over, or by mail. */
export class Shipment {
  readonly remark = new TextController();
  readonly number = new TextController();
  readonly pictures = new PictureList(9);
  company = companies[0] as string;
  address?: AddressModel = undefined;

  constructor(readonly order: SoldOrderModel) {
    makeAutoObservable(this, { order: false, address: observableRef }, { autoBind: true });
    // Without one, the resident is asked.
    getDefaultAddress().then(
      (address) => address && !this.address && this.setAddress(address),
      () => {},
    );
  }

  private setAddress(address: AddressModel) {
    this.address = address;
  }

  async chooseAddress() {
    const address = await nav.push('/mall/address-select', { selectMode: true });
    if (address) this.setAddress(address);
  }

  async chooseCompany() {
    const options = companies.map((name) => ({ value: name, label: name }));
    const company = await askOption({ title: '快递公司', options, chosen: this.company });
    if (company) this.setCompany(company);
  }

  private setCompany(company: string) {
    this.company = company;
  }

  /** Answers true when the server knows that it is on its way. */
  send = once(async (isMailed: boolean) => {
    const { order, address, company } = this;
    const trackingNumber = this.number.text.trim();
    if (isMailed && !address) return toast('请选择邮寄地址');
    if (isMailed && !trackingNumber) return toast('请输入快递单号');
    const files = await this.pictures.upload();
    await updateSecondhOrderShipment(order, {
      description: this.remark.text.trim(),
      images: files.map(({ url }) => url),
      ...(isMailed && {
        trackingNumber,
        expressCompany: company,
        address: `${address?.whole} ${address?.name} ${address?.phone}`,
      }),
    });
    toast('发货信息已确认');
    return true;
  });
}
