import { type RefObject, useState } from 'react';
import { LeadingDebounce } from '@/app/core/utils/debounce';
import save from '@/assets/images/health_share_action_save.webp';
import wechat from '@/assets/images/health_share_action_wechat.webp';
import moments from '@/assets/images/wechat_moments.webp';
import css from './share_actions.module.css';
import { saveCard, shareCard } from './share_card_actions';

interface Props {
  card: RefObject<SVGSVGElement | null>;
  /** The beginning of a saved card's file name. */
  fileName: string;
  /** The card's name in messages to the resident. */
  cardName?: string;
  onShared?: () => void;
}

/** Buttons that save a card to the phone's album, or share it through WeChat. */
export function ShareActions({ card, fileName, cardName = '二维码', onShared }: Props) {
  // A second tap must neither open WeChat twice nor save twice.
  const [saving] = useState(() => new LeadingDebounce());
  const [sharing] = useState(() => new LeadingDebounce());
  const keep = () =>
    saving.call(() => {
      if (card.current) saveCard(card.current, fileName, cardName);
    });
  const share = (scene: 'chat' | 'moments') =>
    sharing.call(async () => {
      if (card.current && (await shareCard(card.current, scene))) onShared?.();
    });
  const actions = [
    { label: '保存本地', icon: save, onTap: keep },
    { label: '微信', icon: wechat, onTap: () => share('chat') },
    { label: '微信朋友圈', icon: moments, onTap: () => share('moments') },
  ];
  return (
    <footer className={css.actions}>
      {actions.map(({ label, icon, onTap }) => (
        <button key={label} type="button" onClick={onTap}>
          <img src={icon} alt="" />
          {label}
        </button>
      ))}
    </footer>
  );
}
