import { nav } from '@/app/core/navigation/navigator';
import css from './choice_menu.module.css';
import { length } from './length';
import type { Option } from './option_sheet';

interface Question<T> {
  options: readonly Option<T>[];
  chosen: T;
}

/** Opens a small menu below `button`. Resolves with the chosen value, or with undefined after a tap beside it. */
export function askBelow<T>(button: Element, { options, chosen }: Question<T>): Promise<T | undefined> {
  const page = (button.closest('[data-route]') ?? document.body).getBoundingClientRect();
  const { left, right, bottom } = button.getBoundingClientRect();
  const isLeft = left + right < page.left + page.right;
  const edge = `max(${length(12)}, ${isLeft ? left - page.left : page.right - right}px)`;
  const place = { top: bottom - page.top, [isLeft ? 'left' : 'right']: edge };
  return nav.dialog<T>(
    (close) => (
      <div className={css.menu} data-left={isLeft || undefined} style={place}>
        {options.map(({ value, label }) => (
          <button
            key={String(value)}
            type="button"
            aria-pressed={value === chosen}
            onClick={() => close(value)}
          >
            <span>{label}</span>
          </button>
        ))}
      </div>
    ),
    { className: css.room },
  );
}
