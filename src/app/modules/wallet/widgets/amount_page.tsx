import type { ReactNode } from 'react';
import { dismissKeyboard } from '@/app/core/utils/dismiss_keyboard';
import type { TextController } from '@/app/core/widgets/element/text_controller';
import { TextField } from '@/app/core/widgets/element/text_field';
import css from './amount_page.module.css';
import { WalletScaffold } from './wallet_scaffold';

interface Props {
  title: string;
  label: string;
  amount: TextController;
  children: ReactNode;
}

/** Yuan with at most two decimals; what follows them is dropped. */
const moneyIn = (text: string) => /^\d*\.?\d{0,2}/.exec(text)?.[0] ?? '';

/** A page with one large field for an amount. */
export const AmountPage = ({ title, label, amount, children }: Props) => (
  <WalletScaffold title={title}>
    <div className={`grow ${css.page}`} {...dismissKeyboard}>
      <h2>{label}</h2>
      <div className={css.money}>
        <span aria-hidden="true">￥</span>
        <TextField
          controller={amount}
          label={label}
          hintText="请输入"
          keyboardType="decimal"
          onChanged={(text) => {
            amount.text = moneyIn(text);
          }}
        />
      </div>
      {children}
    </div>
  </WalletScaffold>
);
