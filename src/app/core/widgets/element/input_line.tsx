import { observer } from 'mobx-react-lite';
import { PageConstants } from '@/app/core/constrants/page_constants';
import { type Length, length } from '../length';
import css from './inputs.module.css';
import { TextField, type TextFieldProps } from './text_field';

interface Props
  extends Pick<TextFieldProps, 'controller' | 'hintText' | 'keyboardType' | 'maxLength' | 'onChanged'> {
  label: string;
  labelWidth?: Length;
  filledTextColor?: string;
}

/** A row of a form: its label, and the field in a grey box. */
export const InputLine = observer(function InputLine(props: Props) {
  const { label, labelWidth = PageConstants.inputLabelWidth, filledTextColor, ...field } = props;
  const isFilled = field.controller.text.trim() !== '';
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the field is inside
    <label className={css.line}>
      <span style={{ width: length(labelWidth) }}>{label}</span>
      <TextField
        hintText="输入"
        maxLength={11}
        {...field}
        className={css.box}
        style={{ color: isFilled ? filledTextColor : '#666666' }}
      />
    </label>
  );
});
