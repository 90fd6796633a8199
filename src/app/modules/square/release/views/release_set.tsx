import { useState } from 'react';
import { useEntry } from '@/app/core/navigation/use_controller';
import { RadioItem } from '@/app/core/widgets/list_row/radio_item';
import { Section } from '@/app/core/widgets/list_row/section';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { visibleRanges } from '../visible_ranges';
import css from './release_set.module.css';

/** Who may see a post. Only 完成 changes it. */
export function ReleaseSet() {
  const entry = useEntry<'/release/set'>();
  const [visibility, setVisibility] = useState<number>(entry.args.visibility);
  return (
    <div className={`screen ${css.page}`}>
      <header className={css.bar}>
        <button type="button" className="press" onClick={() => entry.close(visibility)}>
          完成
        </button>
      </header>
      <ScrollView className="grow">
        <Section title="可见范围">
          {visibleRanges.map(({ value, title, subtitle }) => (
            <RadioItem
              key={value}
              label={title}
              description={subtitle}
              value={value}
              groupValue={visibility}
              onChanged={() => setVisibility(value)}
            />
          ))}
        </Section>
      </ScrollView>
    </div>
  );
}
