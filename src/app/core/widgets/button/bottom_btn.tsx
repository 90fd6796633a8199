import css from './buttons.module.css';
import { PrimaryBtn, type PrimaryBtnProps } from './primary_btn';

/** The one big button at the end of a page. */
export const BottomBtn = (props: Pick<PrimaryBtnProps, 'text' | 'onTap' | 'loading' | 'look'>) => (
  <div className={css.bottom}>
    <PrimaryBtn size="big" {...props} />
  </div>
);
