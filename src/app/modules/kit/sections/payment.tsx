import { useState } from 'react';
import { askPayPassword } from '@/app/core/payment/pay_password';
import { type PayWay, PayWays } from '@/app/core/payment/pay_ways';
import { toast } from '@/app/core/widgets/toast';
import css from '../kit_view.module.css';

export const title = '支付';

export default function Payment() {
  const [way, setWay] = useState<PayWay>();
  const ask = async () => toast((await askPayPassword()) ? '输入了6位密码' : '取消了');
  return (
    <div className={css.stack}>
      <div className="card" style={{ padding: '0 14px' }}>
        <PayWays chosen={way} onChoose={setWay} />
      </div>
      <button type="button" className="btn low" onClick={ask}>
        支付密码
      </button>
    </div>
  );
}
