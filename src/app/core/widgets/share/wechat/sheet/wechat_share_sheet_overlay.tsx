import { useRef, useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { LeadingDebounce } from '@/app/core/utils/debounce';
import save from '@/assets/images/health_share_action_save.webp';
import wechat from '@/assets/images/health_share_action_wechat.webp';
import moments from '@/assets/images/share_action_wechat_pyq.webp';
import { ShareCard } from './share_card';
import { saveCard, shareCard } from './share_card_actions';
import css from './wechat_share_sheet_overlay.module.css';

/** Lets the resident share a page: a card with its link as a QR code, to keep or to send through WeChat. */
export const showWechatShareSheet = (qrData: () => string) =>
  nav.sheet((close) => <WechatShareSheetOverlay qrData={qrData} close={close} />);

interface Props {
  /** The link to share; asked whenever the card is drawn. */
  qrData: () => string;
  close: Close;
}

export function WechatShareSheetOverlay({ qrData, close }: Props) {
  const card = useRef<SVGSVGElement>(null);
  // A second tap must not open WeChat twice.
  const [once] = useState(() => new LeadingDebounce());
  const share = async (scene: 'chat' | 'moments') => {
    if (card.current && (await shareCard(card.current, scene))) close();
  };
  const actions = [
    { label: '保存本地', icon: save, run: () => card.current && saveCard(card.current, 'wechat_share_qr') },
    { label: '微信', icon: wechat, run: () => share('chat') },
    { label: '微信朋友圈', icon: moments, run: () => share('moments') },
  ];
  return (
    <div className={css.sheet}>
      <h2>分享给好友</h2>
      <ShareCard ref={card} title="分享" note="此二维码有效期24小时" data={qrData()} />
      <footer>
        {actions.map(({ label, icon, run }) => (
          <button key={label} type="button" onClick={() => once.call(run)}>
            <img src={icon} alt="" />
            {label}
          </button>
        ))}
      </footer>
    </div>
  );
}
