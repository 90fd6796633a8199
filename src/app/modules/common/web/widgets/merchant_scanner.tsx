import { useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { BackBarWidget } from '@/app/core/widgets/back_bar';
import { Camera } from '@/app/core/widgets/camera/camera';
import { CodeScanner } from '@/app/core/widgets/camera/code_scanner';
import css from './merchant_scanner.module.css';

/** Lets a merchant scan a customer's code; completes with nothing when they go back instead. */
export const scanForMerchant = () => nav.cover<string>((close) => <MerchantScanner close={close} />);

function MerchantScanner({ close }: { close: Close<string> }) {
  const [camera] = useState(() => new Camera('back', false, { refused: '请开启相机权限后重试' }));
  return (
    <div className={css.scanner}>
      <CodeScanner camera={camera} kinds="any" onCode={(code) => close(code)} />
      <p className={css.hint}>将二维码/条形码放入框内，即可自动识别</p>
      <div className={css.bar}>
        <BackBarWidget title="扫码核销" titleColor="#fff" />
      </div>
    </div>
  );
}
