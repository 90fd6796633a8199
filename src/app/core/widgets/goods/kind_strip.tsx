import type { Int64 } from '@/app/core/utils/json_value';
import { length } from '../length';
import { NetImage } from '../net_image';
import { useCentred } from '../use_centred';
import css from './kind_strip.module.css';

interface Kind {
  id: Int64;
  name: string;
  image: string;
}

interface Props<T> {
  /** Undefined while they are loading: placeholders are shown. */
  kinds?: readonly T[];
  chosen: Int64;
  onChoose: (kind: T) => void;
}

/** Tabs with pictures above a list, to choose which kind of items it shows. */
export function KindStrip<T extends Kind>({ kinds, chosen, onChoose }: Props<T>) {
  const strip = useCentred<HTMLDivElement>(chosen);
  return (
    <div ref={strip} className={css.strip} role="tablist">
      {!kinds &&
        [48, 56, 40, 52, 48].map((width, i) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: they never move
          <div key={i}>
            <i className="bone" />
            <i className="bone" style={{ width: length(width) }} />
          </div>
        ))}
      {kinds?.map((kind) => (
        <button
          key={String(kind.id)}
          type="button"
          role="tab"
          aria-selected={kind.id === chosen}
          onClick={() => onChoose(kind)}
        >
          <NetImage url={kind.image} width={36} height={36} fit="contain" />
          <span className="cut">{kind.name || '分类'}</span>
        </button>
      ))}
    </div>
  );
}
