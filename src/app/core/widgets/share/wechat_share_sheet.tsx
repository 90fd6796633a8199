import { useRef } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { ShareActions } from './share_actions';
import { ShareCard } from './share_card';
import css from './wechat_share_sheet.module.css';

/** Lets the resident share a page: a card with its link as a QR code, to keep or to send through WeChat. */
export const showWechatShareSheet = (link: string, looks: Looks = {}) =>
  nav.sheet((close) => <WechatShareSheet link={link} close={close} {...looks} />);

interface Looks {
  /** On the card. */
  title?: string;
  /** The beginning of a saved card's file name. */
  fileName?: string;
  /** The card's name in messages to the resident. */
  cardName?: string;
}

interface Props extends Looks {
  link: string;
  close: Close;
}

function WechatShareSheet(props: Props) {
  const { link, close, title = '分享', fileName = 'wechat_share_qr', cardName = '图片' } = props;
  const card = useRef<SVGSVGElement>(null);
  return (
    <div className={css.sheet}>
      <h2 className="sheet-title">分享给好友</h2>
      <ShareCard ref={card} title={title} note="此二维码有效期24小时" data={link} />
      <ShareActions card={card} fileName={fileName} cardName={cardName} onShared={close} />
    </div>
  );
}
