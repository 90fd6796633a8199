import { nav } from '@/app/core/navigation/navigator';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { PickerSheet } from '@/app/core/widgets/picker_sheet';
import css from '../views/sales.module.css';

/** Asks the seller to confirm a refund, which pays the money back at once. */
export const askAgreeRefund = (amount: string) =>
  nav.sheet<boolean>((close) => (
    <PickerSheet
      title="同意退款?"
      fitsContent
      footer={
        <footer className={css.ways}>
          <PrimaryBtn text="取消" size="big" look="quiet" onTap={() => close(false)} />
          <PrimaryBtn text="确定" size="big" onTap={() => close(true)} />
        </footer>
      }
    >
      <p className={`num ${css.warning}`}>
        同意后将<b>直接退款 ¥ {amount}给买家，请谨慎操作</b>
      </p>
    </PickerSheet>
  ));
