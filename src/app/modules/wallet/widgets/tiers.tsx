import css from './tiers.module.css';

interface Props {
  /** In fen. */
  tiers: number[];
  chosen: number;
  onChoose: (fen: number) => void;
}

/** The amounts that can be recharged. */
export const Tiers = ({ tiers, chosen, onChoose }: Props) => (
  <div className={css.tiers}>
    {tiers.map((fen) => (
      <button
        key={fen}
        type="button"
        className="num"
        aria-pressed={fen === chosen}
        onClick={() => onChoose(fen)}
      >
        {fen === 1 ? '¥0.01 测试' : `¥${fen / 100}`}
      </button>
    ))}
  </div>
);
