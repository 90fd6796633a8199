import { useState } from 'react';
import { AppQrCode } from '@/app/core/widgets/app_qr_code';
import { shareLink } from '@/app/core/widgets/share/share_link';
import { showWechatShareSheet } from '@/app/core/widgets/share/wechat_share_sheet';
import css from '../kit_view.module.css';

export const title = '二维码与分享';

export default function Codes() {
  const [text, setText] = useState('mine_1948327650219483137');
  return (
    <div className={css.stack}>
      <input value={text} onChange={(event) => setText(event.target.value)} aria-label="二维码内容" />
      <div className={css.flow}>
        <div style={{ width: 120, height: 120 }}>
          <AppQrCode data={text} />
        </div>
        <div style={{ width: 160, height: 100 }}>
          <AppQrCode data={text} foreground="#0a8a99" background="#e5fafc" quietZone={0} />
        </div>
      </div>
      <button
        type="button"
        className="btn low"
        onClick={() => showWechatShareSheet(shareLink('/house/detail', 42))}
      >
        分享
      </button>
    </div>
  );
}
