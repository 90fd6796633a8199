import { Icon } from '@/app/core/widgets/icon';
import unticked from '@/assets/images/health_share_check_mark.svg?raw';
import ticked from '@/assets/images/health_share_check_selected.svg?raw';
import css from './agreement_row.module.css';

interface Props {
  text: string;
  isAgreed: boolean;
  onToggle: () => void;
}

/** A consent to tick, shown above the button that requires it. */
export const AgreementRow = ({ text, isAgreed, onToggle }: Props) => (
  <button type="button" className={css.agreement} aria-pressed={isAgreed} onClick={onToggle}>
    <Icon svg={isAgreed ? ticked : unticked} size={18} />
    {text}
  </button>
);
