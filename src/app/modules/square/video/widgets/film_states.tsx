import css from './film.module.css';

export const FilmLoading = ({ text }: { text: string }) => (
  <div className={css.state} role="status">
    <i className="spin" />
    {text}
  </div>
);

interface Props {
  text: string;
  onRetry: () => void;
}

/** What stands in place of a film that isn't there. */
export const FilmNotice = ({ text, onRetry }: Props) => (
  <div className={css.state} role="alert">
    {text}
    <button type="button" onClick={onRetry}>
      重试
    </button>
  </div>
);
