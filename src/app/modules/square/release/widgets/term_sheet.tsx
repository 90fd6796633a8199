import { useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { decimalText } from '@/app/core/utils/common';
import { typedPhoneNumber } from '@/app/core/utils/phone_number';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { BuildInput } from '@/app/core/widgets/element/build_input';
import { InputLine } from '@/app/core/widgets/element/input_line';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { type Term, termProblem } from '../listing_forms';
import css from './term_sheet.module.css';

interface Props {
  term: Term;
  /** Returns the form's answer for a key. The sheet only changes the answers once all of them are valid. */
  answer: (key: string) => TextController;
}

export const showTermSheet = (props: Props) =>
  nav.sheet((close) => <TermSheet {...props} close={close} />, { pullable: false });

/** Pasted numbers can be longer than the 11 digits that stay: "+86 138 0013 8000". */
const phoneField = (controller: TextController) => ({
  maxLength: undefined,
  onChanged(text: string) {
    controller.text = typedPhoneNumber(text);
  },
});

function TermSheet({ term, answer, close }: Props & { close: () => void }) {
  const [typed] = useState(() =>
    term.fields.map((field) => {
      const { text } = answer(field.key);
      const shown = field.isPrice && Number(text) ? decimalText(Number(text)) : text;
      return { field, controller: new TextController(shown) };
    }),
  );
  const confirm = () => {
    const problem = typed
      .map(({ field, controller }) => termProblem(field, controller.text.trim()))
      .find(Boolean);
    if (problem) return msgSnackbar(problem);
    for (const { field, controller } of typed) answer(field.key).text = controller.text.trim();
    close();
  };
  const isPhrase = term.fields.some(({ unit }) => unit);
  return (
    <div className={css.sheet}>
      <h2>{term.title}</h2>
      <div className={isPhrase ? css.phrase : css.lines}>
        {typed.map(({ field: { key, name, before, isPrice, ...field }, controller }) =>
          isPhrase ? (
            <BuildInput key={key} controller={controller} beforeUnit={before} {...field} />
          ) : (
            <InputLine
              key={key}
              label={name}
              controller={controller}
              {...field}
              {...(field.keyboardType === 'tel' && phoneField(controller))}
            />
          ),
        )}
      </div>
      {term.isPrice && (
        <p>
          基础软件服务费<span>成交额（含运费）*0.6%</span>
        </p>
      )}
      <PrimaryBtn text="确定" size="big" onTap={confirm} />
    </div>
  );
}
