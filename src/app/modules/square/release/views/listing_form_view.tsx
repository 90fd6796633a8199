import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useEntry } from '@/app/core/navigation/use_controller';
import { countCharacters } from '@/app/core/utils/characters';
import type { Loaded } from '@/app/core/utils/loaded';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { AttrSection } from '@/app/core/widgets/element/attr_section';
import { BuildInput } from '@/app/core/widgets/element/build_input';
import { ExpandablePanel } from '@/app/core/widgets/element/expandable_panel';
import { FormRow } from '@/app/core/widgets/element/form_row';
import type { TextController } from '@/app/core/widgets/element/text_controller';
import { TextField } from '@/app/core/widgets/element/text_field';
import { PictureField } from '@/app/core/widgets/picture/picture_field';
import { PartsRetryLine } from '@/app/core/widgets/retry_line';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import type { DictionaryModel } from '@/app/data/models/dictionary_model';
import type { ListingKind } from '@/app/data/models/my_listing';
import { longestText } from '../controllers/description';
import { ListingFormController } from '../controllers/listing_form_controller';
import { listingForms, type Question } from '../listing_forms';
import { AiLine } from '../widgets/ai_line';
import { showTermSheet } from '../widgets/term_sheet';
import css from './listing_form_view.module.css';

const forms = [
  { label: '发闲置', route: '/release/secondh' },
  { label: '发零工', route: '/release/employment' },
  { label: '发房源', route: '/release/house' },
] as const;

/** Opens a form. If it is already open further down, goes back to it, because it still holds what was written there. */
async function openForm(route: string) {
  if (!nav.pages.some(({ name }) => name === route)) return nav.push(route);
  for (let left = nav.page; left?.name !== route; left = nav.page) {
    await nav.back();
    // The resident has chosen to stay in the current form.
    if (nav.page === left) return;
  }
}

export const ListingFormView = observer(function ListingFormView({ kind }: { kind: ListingKind }) {
  const entry = useEntry();
  const [form] = useState(() => new ListingFormController(kind, entry));
  useEffect(() => void form.open(), [form]);
  const { title, hint, aboutTitle } = listingForms[kind];
  const isAbout = form.about.some(({ label }) => label === form.lastProblem?.label);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={title} actions={<PrimaryBtn text="发布" size="low" onTap={form.onRelease} />} />
      <ScrollView className="grow">
        <section className={css.card}>
          <Needed form={form}>
            <div className={css.pictures}>
              <PictureField pictures={form.pictures} />
            </div>
            <TextField controller={form.text} hintText={hint} maxLength={longestText} lines={4} />
            <Count text={form.text} />
          </Needed>
          <AiLine wording={form.wording} />
        </section>
        <ExpandablePanel title={aboutTitle} openOn={isAbout && form.lastProblem}>
          {form.about.map((question) => (
            <Needed key={question.label} form={form} label={question.label}>
              <Answer form={form} question={question} />
            </Needed>
          ))}
        </ExpandablePanel>
        <section className={css.card}>
          {form.terms.map((term) => (
            <Needed key={term.label} form={form} label={term.label}>
              <FormRow
                label={term.label}
                value={form.termText(term)}
                style={term.isPrice && { color: 'var(--orange-ink)' }}
                onTap={() => showTermSheet({ term, answer: form.answer })}
              />
            </Needed>
          ))}
          {kind === 'secondHand' && <FormRow label="发货方式">买家自提</FormRow>}
          <FormRow label="所在位置" value={form.placeText} onTap={form.onLocation} />
        </section>
      </ScrollView>
      <footer className={css.kinds}>
        {forms.map(({ label, route }) => (
          <button
            key={route}
            type="button"
            aria-current={route === entry.name}
            onClick={() => openForm(route)}
          >
            {label}
          </button>
        ))}
      </footer>
    </div>
  );
});

const Count = observer(function Count({ text }: { text: TextController }) {
  return (
    <small className={`num ${css.count}`}>
      {countCharacters(text.text)}/{longestText}
    </small>
  );
});

interface NeededProps {
  form: ListingFormController;
  /** The label of the answer; undefined for the pictures and the text. */
  label?: string;
  children: ReactNode;
}

/** Scrolls into view if publishing failed because of this answer, and stays marked until that is corrected. */
const Needed = observer(function Needed({ form, label, children }: NeededProps) {
  const box = useRef<HTMLDivElement>(null);
  const lack = form.lastProblem?.label === label ? form.lastProblem : undefined;
  useEffect(() => {
    if (lack) box.current?.scrollIntoView({ block: 'center', behavior: 'smooth' });
  }, [lack]);
  return (
    <div ref={box} className={css.needed} data-lacking={lack && label !== undefined && form.isLacking(label)}>
      {children}
    </div>
  );
});

const Answer = observer(function Answer({
  form,
  question,
}: {
  form: ListingFormController;
  question: Question;
}) {
  const { label } = question;
  if ('numbers' in question) {
    const [first, ...others] = question.numbers;
    if (first && others.length === 0) {
      const { key, unit, maxLength } = first;
      return (
        <FormRow label={label} controller={form.answer(key)} keyboardType="decimal" maxLength={maxLength}>
          {unit}
        </FormRow>
      );
    }
    return (
      <FormRow label={label}>
        {question.numbers.map(({ key, before, unit, maxLength }) => (
          <BuildInput
            key={key}
            controller={form.answer(key)}
            beforeUnit={before}
            unit={unit}
            maxLength={maxLength}
            keyboardType="decimal"
          />
        ))}
      </FormRow>
    );
  }
  const answer = form.answer(question.key);
  if (!('dictionary' in question)) {
    const { maxLength, keyboardType } = question;
    return <FormRow label={label} controller={answer} {...{ maxLength, keyboardType }} />;
  }
  return <Choice question={question} answer={answer} of={form.options[question.dictionary]} />;
});

interface ChoiceProps {
  question: Extract<Question, { dictionary: string }>;
  answer: TextController;
  of?: Loaded<DictionaryModel[]>;
}

const Choice = observer(function Choice({ question, answer, of }: ChoiceProps) {
  // `AttrSection` has a text field for 其他, which replaces the dictionary's own 其他.
  const options = (of?.value ?? []).filter(({ dictLabel }) => !question.showOther || dictLabel !== '其他');
  return (
    <>
      <AttrSection
        title={question.label}
        options={options}
        value={answer.text}
        showOther={question.showOther}
        onSelect={(text) => {
          answer.text = text;
        }}
      />
      {of && <PartsRetryLine of={[of]} />}
    </>
  );
});
