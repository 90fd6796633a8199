import css from './order_stand.module.css';

interface Props {
  status: string;
  /** What comes next, or who is to do it. */
  hint?: string;
}

/** On top of an order's page: how it stands. */
export const OrderStand = ({ status, hint }: Props) => (
  <header className={css.stand}>
    <svg viewBox="0 0 24 24" aria-hidden="true">
      <path d="m7.5 12.3 3.2 3.2 5.8-6" />
    </svg>
    <div>
      <h2>{status}</h2>
      {hint && <p className="num">{hint}</p>}
    </div>
  </header>
);

interface ActionsProps {
  /** The last one leads. */
  buttons: readonly { text: string; look?: string }[];
  onButton: (text: string) => void;
  note?: string;
}

/** At the foot of an order's page: what can be done with it. */
export const OrderFoot = ({ buttons, onButton, note }: ActionsProps) =>
  buttons.length > 0 && (
    <footer className={css.foot}>
      {note && <span>{note}</span>}
      {buttons.map(({ text, look = '' }) => (
        <button
          key={text}
          type="button"
          className={`btn ${{ main: '', gold: 'line', danger: 'danger line' }[look] ?? 'quiet'}`}
          onClick={() => onButton(text)}
        >
          {text}
        </button>
      ))}
    </footer>
  );
