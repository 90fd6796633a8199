import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import type { FeatureGuideController } from '@/app/core/widgets/feature_guide_controller';
import { FeatureGuideOverlay } from '@/app/core/widgets/feature_guide_overlay';
import { HealthHomeController } from '../controllers/health_home_controller';

/** The last one points at the tab bar, the others at the page. */
const steps = [
  {
    label: '定位与状态',
    title: '确认当前服务小区',
    description: '顶部显示当前位置和更多操作，可确认当前健康服务所在的小区。',
  },
  {
    label: '风险提醒',
    title: '查看预警数量',
    description: '预警入口会汇总异常体征和待处理提醒，数字越高越需要优先查看。',
  },
  {
    label: '检测入口',
    title: 'AI 中医检测',
    description: '点击“去检测”即可进入快速检测流程，无需排队等待，适合新用户首次体验。',
  },
  {
    label: '成员管理',
    title: '切换或新增成员',
    description: '当前默认查看自己的健康档案，点击加号可添加父母、子女等家庭成员。',
  },
  {
    label: '体征数据',
    title: '查看核心体征',
    description: '血压、血糖、血氧、心率、体温、睡眠和步数集中展示，点击任一项进入详情趋势。',
  },
  {
    label: '健康分',
    title: '关注健康分',
    description: '健康分用于快速判断当前状态；新账号未同步数据时会显示 0 分。',
  },
  {
    label: '常用服务',
    title: '进入常用功能',
    description: '自测四诊、体检自传、健康任务、居家养老、专家评估、健康报告、体征监测和档案信息都在这里。',
  },
  {
    label: '专项报告',
    title: '查看专项报告',
    description: '五运六气、中医四诊、西医体检和 AI 生物能可分别查看更细的分析结果。',
  },
  {
    label: '底部导航',
    title: '切换主模块',
    description: '底部可在健康、本地商圈、宠物管家、社区广场和我的之间切换；中间 AI 是智能总入口。',
  },
];

/** The guide for new residents. It starts once the health data has loaded. */
export const HealthHomeGuideOverlay = observer(function HealthHomeGuideOverlay({
  guide,
}: {
  guide: FeatureGuideController;
}) {
  const { homeData } = useController(HealthHomeController);
  return (
    <FeatureGuideOverlay
      controller={guide}
      isReady={homeData?.value !== undefined}
      steps={steps}
      completionText="首页关键能力已经介绍完毕，可以开始使用健康管理服务。"
      panelTopFromStep={5}
      spotlightBottomLimits={{ 4: 0.57 }}
    />
  );
});
