import { observer } from 'mobx-react-lite';
import { isDigitTooMany, typedPhoneNumber } from '@/app/core/utils/phone_number';
import { digitsIn } from '@/app/core/utils/typed_text';
import type { TextController } from '@/app/core/widgets/element/text_controller';

interface Props {
  controller: TextController;
  hint: string;
  /** `password` shows dots. All but phone numbers have six digits. */
  kind?: 'password' | 'code' | 'phone';
}

const looks = {
  password: { type: 'password', autoComplete: 'off' },
  code: { type: 'text', autoComplete: 'one-time-code' },
  phone: { type: 'tel', autoComplete: 'tel' },
};

/** A masked number can't be edited, so the first change replaces all of it. */
const withoutMask = (before: string, after: string) =>
  before.includes('*') ? after.replace(before, '').replace(/.*\*.*/, '') : after;

const sixDigits = (text: string) => digitsIn(text).slice(0, 6);

/** A bare field that takes digits only. */
export const DigitField = observer(function DigitField({ controller, hint, kind = 'password' }: Props) {
  const accept = kind === 'phone' ? typedPhoneNumber : sixDigits;
  return (
    <input
      {...looks[kind]}
      className="num"
      inputMode="numeric"
      aria-label={hint}
      placeholder={hint}
      value={controller.text}
      onChange={({ target }) => {
        if (kind === 'phone' && isDigitTooMany(controller.text, target.value)) return;
        controller.text = accept(withoutMask(controller.text, target.value));
      }}
    />
  );
});
