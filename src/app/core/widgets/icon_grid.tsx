import css from './icon_grid.module.css';
import { type Length, length } from './length';

export interface IconGridItem {
  title: string;
  /** The address of its picture. */
  icon: string;
}

interface Props<Item extends IconGridItem> {
  items: readonly Item[];
  columns: number;
  iconSize?: Length;
  onTap: (item: Item) => void;
}

/** Ways to other pages, each a picture with its name. */
export const IconGrid = <Item extends IconGridItem>({
  items,
  columns,
  iconSize = 30,
  onTap,
}: Props<Item>) => (
  <div className={css.grid} style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}>
    {items.map((item) => (
      <button key={item.title} type="button" onClick={() => onTap(item)}>
        <img
          src={item.icon}
          alt=""
          draggable={false}
          style={{ width: length(iconSize), height: length(iconSize) }}
        />
        <span className="cut">{item.title}</span>
      </button>
    ))}
  </div>
);
