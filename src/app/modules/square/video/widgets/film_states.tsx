import { Icon } from '@/app/core/widgets/icon';
import { useAutoRetry } from '@/app/core/widgets/use_auto_retry';
import { watchSight } from '@/app/core/widgets/watch_sight';
import warning from '@/assets/images/health_warning_icon.svg?raw';
import css from './film.module.css';

export const FilmLoading = ({ text }: { text: string }) => (
  <div className={css.state} role="status">
    <i ref={watchSight} className="spin" />
    {text}
  </div>
);

interface Props {
  text: string;
  /** `text` isn't an error, so there is no warning icon and no automatic retry. */
  isEmpty?: boolean;
  onRetry: () => void;
}

/** Shown in place of a film that is missing or can't be loaded. */
export const FilmNotice = ({ text, isEmpty, onRetry }: Props) => {
  useAutoRetry(!isEmpty, onRetry);
  return (
    <div className={css.state} role="alert">
      {!isEmpty && <Icon svg={warning} size={48} color="rgba(255, 255, 255, 0.7)" />}
      {text}
      <button type="button" onClick={onRetry}>
        重试
      </button>
    </div>
  );
};
