import { useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { copyText } from '@/app/core/utils/outside_apps';
import { AppQrCode } from '../app_qr_code';
import { Tabs } from '../tabs';
import { toast } from '../toast';
import css from './coupon_codes.module.css';

/** The codes that a shop asks for, each as a QR code of its own. */
export async function showCouponCodes(codes: readonly string[]) {
  if (codes.length === 0) return toast('券码正在生成中');
  await nav.dialog<void>((close) => <CouponCodes codes={codes} close={close} />);
}

function CouponCodes({ codes, close }: { codes: readonly string[]; close: () => void }) {
  const [chosen, setChosen] = useState(0);
  const code = codes[chosen] ?? '';
  return (
    <div className={css.dialog}>
      <h2>券码</h2>
      {codes.length > 1 && (
        <Tabs words={codes.map((_, i) => `第 ${i + 1} 张`)} chosen={chosen} onChoose={setChosen} />
      )}
      <div className={css.code}>
        <AppQrCode data={code} />
      </div>
      <p className="num">{code.replace(/\s/g, '').replace(/(.{4})(?=.)/g, '$1 ')}</p>
      <footer>
        <button type="button" className="btn quiet" onClick={() => copyText(code.replace(/\s/g, ''))}>
          复制
        </button>
        <button type="button" className="btn" onClick={() => close()}>
          完成
        </button>
      </footer>
    </div>
  );
}
