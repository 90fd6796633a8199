import type { ReactNode } from 'react';
import { type Length, length } from './length';
import css from './picker_sheet.module.css';

interface Props {
  title: string;
  /** At the right of the title. */
  action?: ReactNode;
  /** A line in grey below the title. */
  note?: string;
  /** Between the title and the list. */
  search?: ReactNode;
  /** The list. */
  children: ReactNode;
  /** Below the list, always in view. */
  footer?: ReactNode;
  /** Makes the sheet only as high as its list. For lists that don't have to load first. */
  fitsContent?: boolean;
}

/** A sheet with a list to choose from. The list shrinks when the keyboard opens. */
export const PickerSheet = ({ title, action, note, search, children, footer, fitsContent }: Props) => (
  <div className={css.sheet}>
    <h2 className="sheet-title">{title}</h2>
    {action && <div className={css.action}>{action}</div>}
    {note && <p className={css.note}>{note}</p>}
    {search && <div className={css.search}>{search}</div>}
    <div className={css.list} data-fits={fitsContent}>
      {children}
    </div>
    {footer}
  </div>
);

/** Placeholder rows while the list loads: a round picture of the size `picture`, and two lines. */
export const PickerPlaceholder = ({ picture }: { picture: Length }) => (
  <div role="progressbar" aria-label="加载中">
    {[40, 28, 36, 46, 32, 42].map((width) => (
      <div key={width} className={css.bones}>
        <i className="bone" style={{ width: length(picture), height: length(picture) }} />
        <i className="bone" style={{ width: `${width}%` }} />
        <i className="bone" style={{ width: `${width * 1.7}%` }} />
      </div>
    ))}
  </div>
);
