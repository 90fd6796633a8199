import { makeAutoObservable } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import { ensureDone } from '@/app/core/utils/ensure_done';
import type { Int64 } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { toast } from '@/app/core/widgets/toast';
import type { AddressModel } from '@/app/data/models/address_model';
import { deleteAddress, getAddressList, setDefaultAddress } from '@/app/data/providers/address';

/** The resident's addresses, and the one that the next order goes to. */
export class MallAddresses {
  readonly book = new Loaded(async () => (await getAddressList(100)).rows);
  private chosenId: Int64 = 0;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get confirmAddresses(): AddressModel[] {
    return this.book.value ?? [];
  }

  /** Until the resident chooses, the default one. */
  get chosen(): AddressModel | undefined {
    const all = this.confirmAddresses;
    return all.find(({ id }) => id === this.chosenId) ?? all.find(({ isDefault }) => isDefault) ?? all[0];
  }

  selectConfirmOrderAddress({ id }: Pick<AddressModel, 'id'>) {
    this.chosenId = id;
  }

  async goAddConfirmAddress() {
    const before = new Set(this.confirmAddresses.map(({ id }) => id));
    if (!(await nav.push('/address/info'))) return;
    // Not `refresh`: until the new address is there, an order could still go to the old one.
    await this.book.reload();
    // If the list hadn't loaded before, all addresses look new. Ids increase, so the highest one is the new address.
    const [added] = this.confirmAddresses
      .filter(({ id }) => !before.has(id))
      .sort((one, other) => (one.id > other.id ? -1 : 1));
    if (added) this.selectConfirmOrderAddress(added);
  }

  async editConfirmAddress(address: AddressModel) {
    if (!(await nav.push('/address/info', address))) return;
    this.selectConfirmOrderAddress(address);
    await this.book.refresh();
  }

  deleteConfirmAddress = once(
    async ({ id }: AddressModel) => {
      await ensureDone(
        () => deleteAddress(id),
        async () => (await getAddressList(100)).rows.every((other) => other.id !== id),
      );
      toast('删除成功');
      // It must not stay in the list if that can't be loaded again.
      this.book.value = this.confirmAddresses.filter((other) => other.id !== id);
      await this.book.refresh();
    },
    () => toast('删除失败'),
  );

  setDefaultConfirmAddress = once(
    async (address: AddressModel) => {
      if (address.isDefault) return;
      await setDefaultAddress(address.id);
      this.selectConfirmOrderAddress(address);
      await this.book.refresh();
    },
    () => toast('设置默认地址失败'),
  );
}
