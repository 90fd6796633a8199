import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { OrderCard } from '@/app/core/widgets/goods/order_card';
import { ListTabs } from '@/app/core/widgets/list_tabs';
import { NetImage } from '@/app/core/widgets/net_image';
import { EmptyState } from '@/app/core/widgets/states';
import { volunteerCall } from '@/app/data/models/around_help';
import { HelpApplicantProfileController } from '../controllers/help_applicant_profile_controller';
import css from './help_applicant_profile_view.module.css';

export const HelpApplicantProfileView = observer(function HelperProfileView() {
  const { name, avatar, profile, projects: lists } = useController(HelpApplicantProfileController);
  const { finishNum = 0, returnNum = 0, cancelNum = 0, avatar: newer } = profile.value ?? {};
  const counts = [
    ['已完成', finishNum],
    ['被驳回', returnNum],
    ['自主取消', cancelNum],
  ] as const;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={name || '申请人'} />
      <header className={css.header}>
        <NetImage url={newer || avatar} width={72} height={72} />
        <dl className="num">
          {counts.map(([label, count]) => (
            <div key={label}>
              <dd>{count}</dd>
              <dt>{label}</dt>
            </div>
          ))}
        </dl>
      </header>
      <ListTabs
        of={lists}
        itemBuilder={({ id, firstPic, title, helpType, singleAwardMoney, createTime }) => (
          <OrderCard
            image={firstPic}
            title={title}
            lines={[`发布时间: ${createTime.slice(0, 16)}`]}
            price={helpType === volunteerCall ? undefined : `${singleAwardMoney || 0}元/人`}
            onTap={() => nav.push('/periphery/circum/detal', { circumId: id })}
          />
        )}
        empty={<EmptyState text="暂无记录" />}
      />
    </div>
  );
});
