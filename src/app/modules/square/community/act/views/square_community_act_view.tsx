import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { dial } from '@/app/core/utils/outside_apps';
import { Block } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FactButton, type FactLine, Facts } from '@/app/core/widgets/goods/facts';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { LoadingState } from '@/app/core/widgets/states';
import type { ActivityModel } from '@/app/data/models/activity_model';
import { SquareCommunityActController } from '../controllers/square_community_act_controller';
import css from './square_community_act_view.module.css';

export const SquareCommunityActView = observer(function SquareCommunityActView() {
  const activity = useController(SquareCommunityActController);
  const { detail, toSignup } = activity;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="活动详情" />
      <ScrollView className="grow" onRefresh={detail.refresh}>
        <LoadedView
          of={detail}
          loading={<LoadingState shape="detail" />}
          errorTexts={{ retryText: '重新加载' }}
        >
          {(value) => <Particulars activity={value} />}
        </LoadedView>
      </ScrollView>
      {activity.canSignup && <BottomBtn text="报名" onTap={toSignup} />}
    </div>
  );
});

const sections = (activity: ActivityModel): [title: string, lines: FactLine[]][] => [
  [
    '活动基本信息',
    [
      ['活动名称', activity.activityName],
      ['活动类型', activity.typeText],
      [
        '活动状态',
        <span key="state" className="teal">
          {activity.stateText}
        </span>,
      ],
      ['是否公益', activity.publicBenefit ? '是' : '否'],
    ],
  ],
  [
    '时间信息',
    [
      ['活动日期', activity.dayText],
      ['活动时间', activity.hoursText],
      ['举办星期', activity.week],
      ['报名时间', activity.signUpText],
    ],
  ],
  ['地点信息', [['详细地址', activity.address]]],
  [
    '报名信息',
    [
      ['招募人数', `${activity.recruitingNum}人`],
      ['实际参与', `${activity.people}人`],
    ],
  ],
  [
    '联系方式',
    [
      ['发布人', activity.creatorName],
      [
        '联系电话',
        activity.contact,
        activity.contact && <FactButton key="call" text="拨打" onTap={() => dial(activity.contact)} />,
      ],
    ],
  ],
];

const Particulars = ({ activity }: { activity: ActivityModel }) => (
  <>
    {activity.pathListList[0] && (
      <div className={css.picture}>
        <NetImage url={activity.pathListList[0]} width="100%" height={190} />
      </div>
    )}
    {sections(activity).map(([title, lines]) => (
      <Block key={title} title={title}>
        <Facts lines={lines.map(([label, value, action]) => [label, value || '--', action])} />
      </Block>
    ))}
    <Block title="活动内容">
      <p className={css.content}>{activity.activityContent || '--'}</p>
    </Block>
  </>
);
