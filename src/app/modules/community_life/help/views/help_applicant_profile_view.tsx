/*
 * Shows a publisher who an applicant is: a header with name, picture and counts of past
 * applications, and below it tabs of the projects behind them. The header and the tabs load
 * separately, so a failure in one leaves the other usable.
 */
import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { BackButton } from '@/app/core/widgets/back_button';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { OrderCard } from '@/app/core/widgets/goods/order_card';
import { ListTabs } from '@/app/core/widgets/list_tabs';
import { PartsRetryLine } from '@/app/core/widgets/retry_line';
import { EmptyState } from '@/app/core/widgets/states';
import { errorTexts } from '../../error_texts';
import { HelpApplicantProfileController } from '../controllers/help_applicant_profile_controller';
import css from './help_applicant_profile_view.module.css';

export const HelpApplicantProfileView = observer(function HelpApplicantProfileView() {
  // `name` and `avatar` don't depend on the profile request, so the header can be filled before it
  // answers. The loaded picture then takes precedence, and the earlier one remains if the profile
  // has none.
  const { name, avatar, profile, projects } = useController(HelpApplicantProfileController);
  const { value } = profile;
  // `as const` keeps each row a pair of label and count; without it both parts would have the type
  // of either. A missing count is drawn as "--", but through `??`, so a real 0 stays 0.
  const counts = [
    ['已完成', value?.finishNum],
    ['被驳回', value?.returnNum],
    ['自主取消', value?.cancelNum],
  ] as const;
  // The status on a card is the word of the open tab and isn't read from the project itself, so a
  // tab must hold projects of one state. Tapping a card opens the project by its `id`, which the
  // route expects as `circumId`.
  return (
    <div className={`screen ${css.page}`}>
      <header className={css.header}>
        <div className={css.bar}>
          <BackButton color="#fff" />
          <h1 className="cut">{name || '申请人'}</h1>
        </div>
        <FallbackPicture src={value?.avatar || avatar} />
        <div>
          <dl className="num">
            {counts.map(([label, count]) => (
              <div key={label}>
                <dd>{count ?? '--'}</dd>
                <dt>{label}</dt>
              </div>
            ))}
          </dl>
          <PartsRetryLine of={[profile]} />
        </div>
      </header>
      <ListTabs
        of={projects}
        errorTexts={errorTexts}
        itemBuilder={({ id, firstPic, title, typeText, price, createTime }) => (
          <OrderCard
            who={typeText}
            status={projects.tabs[projects.tab]?.word}
            isOver
            image={firstPic}
            title={title}
            lines={[`发布时间: ${createTime.slice(0, 16)}`]}
            price={price}
            onTap={() => nav.push('/periphery/circum/detal', { circumId: id })}
          />
        )}
        empty={<EmptyState text="暂无记录" />}
      />
    </div>
  );
});
