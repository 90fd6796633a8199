import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { once } from '@/app/core/utils/once';
import { DictionaryService } from '@/app/data/services/dictionary_service';
import { BottomBtn } from './button/bottom_btn';
import { PrimaryBtn } from './button/primary_btn';
import { RadioIcon } from './list_row/radio_icon';
import css from './option_sheet.module.css';
import { PickerSheet } from './picker_sheet';
import { EmptyState } from './states';

export interface Option<T = string> {
  value: T;
  label: string;
  /** A line in grey below the label. */
  note?: string;
}

interface Question<T> {
  title: string;
  /** A line in grey below the title. */
  note?: string;
  /** A string is the type of a server dictionary whose entries are the options. */
  options: string | readonly Option<T>[];
}

/** Lets the resident choose one option. Resolves with undefined when the sheet is closed without a choice. */
export const askOption = <T = string>(question: Question<T> & { chosen?: T }): Promise<T | undefined> =>
  nav.sheet<T>((close) => (
    <PickerSheet title={question.title} note={question.note} fitsContent>
      <Rows
        options={question.options}
        isChosen={(value) => value === question.chosen}
        onTap={(value) => close(value)}
      />
    </PickerSheet>
  ));

/** The same for several options, which the resident confirms with 确定. */
export const askOptions = <T = string>(
  question: Question<T> & { chosen: readonly T[] },
): Promise<T[] | undefined> =>
  nav.sheet<T[]>((close) => <Several question={question} onConfirm={close} />, { pullable: false });

interface SeveralProps<T> {
  question: Question<T> & { chosen: readonly T[] };
  onConfirm: (chosen: T[]) => void;
}

function Several<T>({ question, onConfirm }: SeveralProps<T>) {
  const [chosen, setChosen] = useState<readonly T[]>(question.chosen);
  const toggle = (value: T) =>
    setChosen(chosen.includes(value) ? chosen.filter((other) => other !== value) : [...chosen, value]);
  return (
    <PickerSheet
      title={question.title}
      note={question.note}
      fitsContent
      footer={<BottomBtn text="确定" onTap={() => onConfirm([...chosen])} />}
    >
      <Rows
        options={question.options}
        isChosen={(value) => chosen.includes(value)}
        onTap={toggle}
        showUnchecked
      />
    </PickerSheet>
  );
}

interface RowsProps<T> {
  options: Question<T>['options'];
  isChosen: (value: T) => boolean;
  onTap: (value: T) => void;
  showUnchecked?: boolean;
}

const Rows = observer(function Rows<T>({ options, isChosen, onTap, showUnchecked }: RowsProps<T>): ReactNode {
  const rows = typeof options === 'string' ? (dictionary(options) as Option<T>[]) : options;
  if (rows.length === 0) {
    return <EmptyState text="暂无可选项">{typeof options === 'string' && <ReloadDictionaries />}</EmptyState>;
  }
  return (
    <div className={css.options}>
      {rows.map(({ value, label, note }) => (
        <button
          key={String(value)}
          type="button"
          className="press"
          aria-pressed={isChosen(value)}
          onClick={() => onTap(value)}
        >
          <span className="grow">
            {label}
            {note && <small>{note}</small>}
          </span>
          <RadioIcon selected={isChosen(value)} showUnchecked={showUnchecked} />
        </button>
      ))}
    </div>
  );
});

const dictionary = (type: string): Option[] =>
  DictionaryService.to.getOptions(type).map(({ dictValue, dictLabel }) => ({
    value: dictValue,
    label: dictLabel,
  }));

/** Dictionaries are loaded when the app starts and after the sign-in. They are missing if there was no network then. */
const ReloadDictionaries = () => {
  const [reload] = useState(() => once(() => DictionaryService.to.refreshFrontDictMap()));
  return <PrimaryBtn text="重新加载" size="low" onTap={reload} />;
};
