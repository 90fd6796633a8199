import { nav } from '@/app/core/navigation/navigator';
import { Icon } from './icon';
import css from './popup_menu.module.css';

export interface PopupMenuItem {
  /** The text of an SVG. */
  icon: string;
  label: string;
  open: () => void;
}

/** Shows a menu in the upper right corner, below the button there, and calls `open` of the chosen item. */
export async function showPopupMenu(items: readonly PopupMenuItem[]) {
  const choice = await nav.dialog<PopupMenuItem>(
    (close) => (
      <div className={css.menu}>
        {items.map((item) => (
          <button key={item.label} type="button" onClick={() => close(item)}>
            <Icon svg={item.icon} />
            {item.label}
          </button>
        ))}
      </div>
    ),
    { undimmed: true, className: css.corner },
  );
  choice?.open();
}
