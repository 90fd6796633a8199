import type { CSSProperties } from 'react';
import blank from '@/assets/images/picture_blank.svg';
import { FallbackPicture } from './fallback_picture';
import css from './icon_grid.module.css';
import { type Length, length } from './length';

export interface IconGridItem {
  title: string;
  /** The address of its picture. */
  icon: string;
  /** Shown when `icon` is empty or can't be loaded; by default, a grey box. */
  fallback?: string;
}

interface Props<Item extends IconGridItem> {
  items: readonly Item[];
  columns: number;
  iconSize?: Length;
  onTap: (item: Item) => void;
}

/** A grid of links to other pages, each an icon with its title. */
export const IconGrid = <Item extends IconGridItem>({
  items,
  columns,
  iconSize = 30,
  onTap,
}: Props<Item>) => (
  <div className={css.grid} style={{ '--columns': columns, '--icon': length(iconSize) } as CSSProperties}>
    {items.map((item) => (
      <button key={item.title} type="button" onClick={() => onTap(item)}>
        <FallbackPicture src={item.icon} fallback={item.fallback ?? blank} />
        <span className="cut">{item.title}</span>
      </button>
    ))}
  </div>
);
