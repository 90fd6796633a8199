import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { ArrowItem } from '@/app/core/widgets/list_row/arrow_item';
import { RadioItem } from '@/app/core/widgets/list_row/radio_item';
import { Section } from '@/app/core/widgets/list_row/section';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { SettingsProfileLocationController } from '../controllers/settings_profile_location_controller';
import css from './settings_profile_location_view.module.css';

export const SettingsProfileLocationView = observer(function SettingsProfileLocationView() {
  const { keyword, location, options, countries, choose, chooseRegion } = useController(
    SettingsProfileLocationController,
  );
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="所在位置" />
      <div className={css.search}>
        {/* The list follows what is typed: the button only puts the keyboard away. */}
        <SearchLine look="gray" controller={keyword} hintText="搜索关键词" onSearch={() => {}} />
      </div>
      <ScrollView className="grow">
        <div className={css.options}>
          {options.map((option, i) => (
            <RadioItem
              key={option.title}
              label={option.title}
              description={option.note}
              value={i}
              groupValue={options.findIndex((other) => other.location === location)}
              onChanged={() => choose(option.location)}
            />
          ))}
        </div>
        {countries.map(({ initial, names }) => (
          <Section key={initial} title={initial}>
            {names.map((name) => (
              <ArrowItem key={name} label={name} onTap={chooseRegion} />
            ))}
          </Section>
        ))}
        {options.length + countries.length === 0 && <EmptyState text="没有找到相关地区" />}
      </ScrollView>
    </div>
  );
});
