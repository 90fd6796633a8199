/*
 * Puts a small `InputItem` between two optional texts, which are also joined into its label for
 * screen readers.
 */
import type { ComponentProps } from 'react';
import { InputItem } from './input_item';
import css from './inputs.module.css';

interface Props extends Pick<ComponentProps<typeof InputItem>, 'controller' | 'keyboardType' | 'onChanged'> {
  beforeUnit?: string;
  unit?: string;
  /**
   * 2 by default: typing 5 behind "12" leaves "12".
   */
  maxLength?: number;
}

/** A small field inside a phrase, as in "共 6 楼层". */
export const BuildInput = ({ beforeUnit = '', unit = '', maxLength = 2, ...field }: Props) => (
  <div className={css.phrase}>
    {beforeUnit}
    <InputItem size="small" maxLength={maxLength} label={beforeUnit + unit} {...field} />
    {unit}
  </div>
);
