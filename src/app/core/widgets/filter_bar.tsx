import { useState } from 'react';
import arrow from '@/assets/images/arrow_down.svg?raw';
import css from './filter_bar.module.css';
import { Icon } from './icon';
import { RadioIcon } from './list_row/radio_icon';
import type { Option } from './option_sheet';
import { useBack } from './use_back';

/** A filter whose options open in a list below the bar. */
export interface Filter<T> {
  /** Shown until something is chosen. */
  name: string;
  options: readonly Option<T>[];
  /** The value of the selected option. For an empty string, which stands for all, the bar shows `name`. */
  chosen: T | undefined;
  onChoose: (value: T) => void;
}

/** A filter that is on or off, such as a sort order. */
export interface FilterWord {
  name: string;
  isOn: boolean;
  onTap: () => void;
  /** Shows an arrow, for a tap that opens further options. */
  hasArrow?: boolean;
}

interface Props {
  // biome-ignore lint/suspicious/noExplicitAny: each filter has values of its own kind
  filters: readonly (Filter<any> | FilterWord)[];
}

/** A bar above a list that filters and sorts it. */
export function FilterBar({ filters }: Props) {
  const [openName, setOpenName] = useState('');
  const close = () => setOpenName('');
  const open = filters.find((filter) => filter.name === openName);
  useBack(openName !== '', close);
  return (
    <div className={css.bar}>
      {filters.map((filter) => {
        if ('onTap' in filter) {
          return (
            <button
              key={filter.name}
              type="button"
              aria-pressed={filter.isOn}
              onClick={() => {
                close();
                filter.onTap();
              }}
            >
              {filter.name}
              {filter.hasArrow && <Icon svg={arrow} color="currentColor" />}
            </button>
          );
        }
        const chosen = filter.options.find(({ value }) => value !== '' && value === filter.chosen);
        return (
          <button
            key={filter.name}
            type="button"
            aria-pressed={chosen !== undefined && chosen.label !== filter.name}
            aria-expanded={filter.name === openName}
            onClick={() => setOpenName(filter.name === openName ? '' : filter.name)}
          >
            <span className="cut">{chosen?.label ?? filter.name}</span>
            <Icon svg={arrow} color="currentColor" />
          </button>
        );
      })}
      {open && 'options' in open && (
        <div className={css.open}>
          <button type="button" className={css.veil} aria-label="收起" onClick={close} />
          <div className={css.list}>
            {open.options.map(({ value, label }) => (
              <button
                key={String(value)}
                type="button"
                className="press"
                aria-pressed={value === open.chosen}
                onClick={() => {
                  close();
                  open.onChoose(value);
                }}
              >
                <span className="grow">{label}</span>
                <RadioIcon selected={value === open.chosen} />
              </button>
            ))}
          </div>
        </div>
      )}
    </div>
  );
}
