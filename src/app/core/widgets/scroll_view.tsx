import type { ComponentProps } from 'react';
import { dismissKeyboard } from '../utils/dismiss_keyboard';
import { PullToRefresh } from './pull_to_refresh';
import css from './scroll_view.module.css';

interface Props extends ComponentProps<'div'> {
  /** Pulling down from the top runs it; a ring turns until it has completed. */
  onRefresh?: () => Promise<unknown>;
}

/** The scrolling part of a page. Dragging it closes the keyboard. */
export function ScrollView({ onRefresh, className = '', children, ...props }: Props) {
  return (
    <div
      {...dismissKeyboard}
      {...props}
      className={`${css.scroller} ${className}`}
      data-refreshes={onRefresh && true}
    >
      <PullToRefresh onRefresh={onRefresh} className={css.content}>
        {children}
      </PullToRefresh>
    </div>
  );
}
