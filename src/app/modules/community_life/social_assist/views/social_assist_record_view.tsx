import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { crystals } from '@/app/core/utils/point_names';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { OrderCard } from '@/app/core/widgets/goods/order_card';
import { ListTabs } from '@/app/core/widgets/list_tabs';
import { EmptyState } from '@/app/core/widgets/states';
import { toast } from '@/app/core/widgets/toast';
import type { SocialAssistModel } from '@/app/data/models/social_assist';
import { errorTexts } from '../../error_texts';
import { openSocialAssist } from '../controllers/open_social_assist';
import { SocialAssistRecordController } from '../controllers/social_assist_record_controller';
import css from './social_assist_record_view.module.css';

/** A donation's `id` is its own; its project has the `autoId`. */
const openOf = ({ autoId }: SocialAssistModel) =>
  autoId ? nav.push('/social/assist/detail', { id: autoId }) : toast('项目不存在');

const open = (project: SocialAssistModel) =>
  project.isOffShelf ? toast('该项目已下架') : openSocialAssist(project);

export const SocialAssistRecordView = observer(function SocialAssistRecordView() {
  const { lists, handleIssueAction } = useController(SocialAssistRecordController);
  const isGift = lists.tab === 1;
  return (
    <div className="screen" style={{ background: 'var(--page-grey)' }}>
      <CommonAppBar title="求助记录" />
      <ListTabs
        of={lists}
        errorTexts={errorTexts}
        itemBuilder={(project) =>
          isGift ? (
            <div className={css.gift}>
              <OrderCard
                image={project.imageUrl}
                title={project.title}
                count={project.statusText}
                lines={[
                  `捐款金额：${project.money || 0}元`,
                  `获得${project.liNum || 0}${crystals}`,
                  project.createTime,
                ]}
                onTap={() => openOf(project)}
              />
            </div>
          ) : (
            <OrderCard
              who={`发起人：${project.name || '-'}`}
              status={project.statusText}
              isOver={project.isOffShelf}
              image={project.imageUrl}
              title={project.title}
              lines={[
                `发起时间：${project.createTime}`,
                `已筹${project.realMoney || 0}元，目标${project.targetMoney || 0}元`,
              ]}
              buttons={project.issueActions.map((text) => ({
                text,
                look: text === '下架关闭' ? 'danger' : undefined,
              }))}
              onButton={(action) => handleIssueAction(project, action)}
              onTap={() => open(project)}
            />
          )
        }
        empty={<EmptyState text="暂无求助记录" />}
      />
    </div>
  );
});
