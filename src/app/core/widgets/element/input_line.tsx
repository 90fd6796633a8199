import { useId } from 'react';
import { FormRow, type FormRowProps } from './form_row';
import { InputItem } from './input_item';
import type { TextFieldProps } from './text_field';

interface Props
  extends FormRowProps,
    Pick<TextFieldProps, 'controller' | 'hintText' | 'keyboardType' | 'maxLength' | 'onChanged'> {
  filledTextColor?: string;
}

/** A row of a form to type in. */
export function InputLine(props: Props) {
  const { controller, hintText, keyboardType = 'text', maxLength = 11, onChanged, filledTextColor } = props;
  const id = useId();
  return (
    <FormRow {...props} field={id}>
      <InputItem
        id={id}
        size="big"
        controller={controller}
        hintText={hintText ?? '输入'}
        keyboardType={keyboardType}
        maxLength={maxLength}
        onChanged={onChanged}
        style={{ color: filledTextColor }}
      />
    </FormRow>
  );
}
