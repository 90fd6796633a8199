import { observer } from 'mobx-react-lite';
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
export const showWechatShareSheet = (qrData: () => string, looks: Looks = {}) =>
  nav.sheet((close) => <WechatShareSheetOverlay qrData={qrData} close={close} {...looks} />);

interface Looks {
  /** On the card. */
  title?: string;
  /** What the names of saved cards begin with. */
  fileName?: string;
}

interface Props extends Looks {
  /** The link to share; asked whenever the card is drawn. */
  qrData: () => string;
  close: Close;
}

export const WechatShareSheetOverlay = observer(function WechatShareSheetOverlay(props: Props) {
  const { qrData, close, title = '分享', fileName = 'wechat_share_qr' } = props;
  const card = useRef<SVGSVGElement>(null);
  // A second tap must neither open WeChat twice nor save twice.
  const [saving] = useState(() => new LeadingDebounce());
  const [sharing] = useState(() => new LeadingDebounce());
  const keep = () =>
    saving.call(() => {
      if (card.current) saveCard(card.current, fileName);
    });
  const share = (scene: 'chat' | 'moments') =>
    sharing.call(async () => {
      if (card.current && (await shareCard(card.current, scene))) close();
    });
  const actions = [
    { label: '保存本地', icon: save, onTap: keep },
    { label: '微信', icon: wechat, onTap: () => share('chat') },
    { label: '微信朋友圈', icon: moments, onTap: () => share('moments') },
  ];
  return (
    <div className={css.sheet}>
      <h2 className="sheet-title">分享给好友</h2>
      <ShareCard ref={card} title={title} note="此二维码有效期24小时" data={qrData()} />
      <footer>
        {actions.map(({ label, icon, onTap }) => (
          <button key={label} type="button" onClick={onTap}>
            <img src={icon} alt="" />
            {label}
          </button>
        ))}
      </footer>
    </div>
  );
});
