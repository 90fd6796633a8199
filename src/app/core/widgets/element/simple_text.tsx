import css from './inputs.module.css';
import { TextField, type TextFieldProps } from './text_field';

/** A field without a frame, for remarks of several lines. */
export const SimpleText = (
  props: Pick<TextFieldProps, 'controller' | 'hintText' | 'maxLength' | 'lines'>,
) => <TextField maxLength={200} lines={4} {...props} className={css.remark} />;
