import { FormRow, type FormRowProps } from './form_row';
import type { TextController } from './text_controller';

interface Props
  extends Pick<
    FormRowProps,
    'label' | 'labelWidth' | 'required' | 'error' | 'hintText' | 'keyboardType' | 'maxLength' | 'onChanged'
  > {
  controller: TextController;
  filledTextColor?: string;
}

/** A label with a grey field to type a few words in. */
export const InputLine = ({ filledTextColor, ...row }: Props) => (
  <FormRow boxed hintText="输入" maxLength={11} {...row} style={{ color: filledTextColor }} />
);
