import { Icon } from '../icon';
import css from './inputs.module.css';
import { TextField, type TextFieldProps } from './text_field';

interface Props
  extends Pick<
    TextFieldProps,
    'controller' | 'hintText' | 'keyboardType' | 'focusNode' | 'label' | 'onChanged'
  > {
  maxLength: number;
  size?: 'small' | 'normal' | 'big';
  hasRoundEnds?: boolean;
  /** An icon before the text, as SVG code. */
  iconFront?: string;
}

/** A field in a grey box, made for numbers unless told otherwise. */
export const InputItem = ({ size = 'normal', hasRoundEnds, iconFront, ...field }: Props) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the field is inside; a tap on the icon belongs to it
  <label className={`reach ${css.box}`} data-size={size} data-round={hasRoundEnds || undefined}>
    {iconFront && <Icon svg={iconFront} />}
    <TextField hintText="输入" keyboardType="numeric" {...field} />
  </label>
);
