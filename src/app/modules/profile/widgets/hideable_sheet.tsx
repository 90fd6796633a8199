import { type ReactNode, useState } from 'react';
import type { Close } from '@/app/core/navigation/navigator';
import { Switch } from '@/app/core/widgets/switch';
import css from './hideable_sheet.module.css';

interface Props {
  title: string;
  isHidden: boolean;
  /** The sheet closes once this has completed with true. */
  onSave: (isHidden: boolean) => Promise<boolean>;
  close: Close;
  /** What to choose from. */
  children: ReactNode;
}

/** Asks for a value of the profile that the resident may also hide (不展示). */
export function HideableSheet({ title, isHidden, onSave, close, children }: Props) {
  const [hidden, setHidden] = useState(isHidden);
  return (
    <div className={css.sheet}>
      <header>
        {/* biome-ignore lint/a11y/noLabelWithoutControl: the switch is inside */}
        <label>
          不展示
          <Switch label="不展示" checked={hidden} onChange={setHidden} />
        </label>
        <h2>{title}</h2>
        <button type="button" onClick={async () => (await onSave(hidden)) && close()}>
          保存
        </button>
      </header>
      <div className={css.choice} inert={hidden}>
        {children}
      </div>
    </div>
  );
}
