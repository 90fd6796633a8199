import css from './inputs.module.css';
import { TextField, type TextFieldProps } from './text_field';

/** A remark of several lines without any frame. */
export const SimpleText = (
  props: Pick<TextFieldProps, 'controller' | 'hintText' | 'maxLength' | 'lines'>,
) => <TextField maxLength={200} lines={4} {...props} className={css.remark} />;
