import { type RefObject, useState } from 'react';
import { LeadingDebounce } from '@/app/core/utils/debounce';
import save from '@/assets/images/health_share_action_save.webp';
import wechat from '@/assets/images/health_share_action_wechat.webp';
import moments from '@/assets/images/wechat_moments.webp';
import css from './share_actions.module.css';
import { saveCard, shareCard } from './share_card_actions';

interface Props {
  card: RefObject<SVGSVGElement | null>;
  /** What the names of saved cards begin with. */
  fileName: string;
  /** What residents call it. */
  called?: string;
  onShared?: () => void;
}

/** What residents can do with a card: keep it among their pictures, or send it through WeChat. */
export function ShareActions({ card, fileName, called = '二维码', onShared }: Props) {
  // A second tap must neither open WeChat twice nor save twice.
  const [saving] = useState(() => new LeadingDebounce());
  const [sharing] = useState(() => new LeadingDebounce());
  const keep = () =>
    saving.call(() => {
      if (card.current) saveCard(card.current, fileName, called);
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
