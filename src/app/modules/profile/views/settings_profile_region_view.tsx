import { useEntry } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { ArrowItem } from '@/app/core/widgets/list_row/arrow_item';
import { Section } from '@/app/core/widgets/list_row/section';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import css from './settings_profile_location_view.module.css';

const regions = [
  { initial: 'A', names: ['安徽', '澳门'] },
  { initial: 'B', names: ['北京'] },
  { initial: 'C', names: ['重庆'] },
  { initial: 'L', names: ['辽宁'] },
];

export function SettingsProfileRegionView() {
  const { close } = useEntry();
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="选择地区" />
      <ScrollView className="grow">
        {regions.map(({ initial, names }) => (
          <Section key={initial} title={initial}>
            {names.map((name) => (
              <ArrowItem key={name} label={name} onTap={() => close(name)} />
            ))}
          </Section>
        ))}
      </ScrollView>
    </div>
  );
}
