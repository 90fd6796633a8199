import type { ReactNode } from 'react';
import { BackButton } from './back_button';
import css from './bars.module.css';

interface Props {
  title: ReactNode;
  titleColor?: string;
  backgroundColor?: string;
  /** Called instead of going back. */
  onBack?: () => void;
  /** With a cross in place of the arrow. */
  closes?: boolean;
  /** Buttons at the right edge. */
  actions?: ReactNode;
}

/** The bar on top of nearly every page. */
export const CommonAppBar = ({ title, titleColor, backgroundColor, onBack, closes, actions }: Props) => (
  <header className={css.bar} style={{ background: backgroundColor, color: titleColor }}>
    <BackButton onBack={onBack} closes={closes} />
    {title ? <h1 className="cut">{title}</h1> : <i />}
    <div className={css.actions}>{actions}</div>
  </header>
);
