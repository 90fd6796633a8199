import css from './agreement_checkbox.module.css';

interface Props {
  label: string;
  checked: boolean;
  onToggle: () => void;
}

export const AgreementCheckbox = ({ label, checked, onToggle }: Props) => (
  <label className={css.box} data-checked={checked}>
    <input type="checkbox" aria-label={label} checked={checked} onChange={onToggle} />
    <svg viewBox="0 0 24 24" aria-hidden="true">
      <path d="m3.514 11.83l5.657 5.656L20.485 6.172" />
    </svg>
  </label>
);
