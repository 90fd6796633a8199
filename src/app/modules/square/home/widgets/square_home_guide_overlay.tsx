import { observer } from 'mobx-react-lite';
import { squareChannels } from '@/app/core/navigation/main_tabs';
import { useController } from '@/app/core/navigation/use_controller';
import { FeatureGuideOverlay } from '@/app/core/widgets/feature_guide_overlay';
import { DiscoveryController } from '../../discovery/controllers/discovery_controller';
import { SquareHomeController } from '../controllers/square_home_controller';

/** The steps of the guide. The last two point at the app's publish button and tab bar, the others at this page. */
const steps = [
  {
    label: '社区定位',
    title: '确认当前社区',
    description: '顶部左侧展示当前社区位置，社区内容、服务和活动会围绕该位置进行推荐。',
  },
  {
    label: '频道切换',
    title: '切换社区频道',
    description: '关注、发现和城市频道位于顶部，当前高亮的是“发现”，可快速切换信息流范围。',
  },
  {
    label: '搜索入口',
    title: '搜索社区内容',
    description: '右上角可搜索活动、服务、闲置、租房和本地帖子。',
  },
  {
    label: '荣誉榜',
    title: '查看九品荣誉榜',
    description: '荣誉榜展示社区活跃用户和排名信息，可点击查看更多。',
  },
  {
    label: '分类导航',
    title: '进入社区分类',
    description: '公益活动、社区服务、二手闲置、房屋租售、灵活用工都在这里快速进入。',
  },
  {
    label: '内容瀑布流',
    title: '浏览社区动态',
    description: '下方以双列卡片展示活动、探店、美食和生活内容，支持点赞互动。',
  },
  {
    label: '发布入口',
    title: '发布社区内容',
    description: '右下角发布按钮用于发布帖子、活动、闲置或本地服务信息。',
  },
  {
    label: '底部导航',
    title: '当前位于社区广场',
    description: '底部导航用于切换健康、本地商圈、宠物管家、社区广场和我的，当前社区广场为选中状态。',
  },
];

/** The guide for new residents. It starts once the 发现 channel has loaded what it points at. */
export const SquareHomeGuideOverlay = observer(function SquareHomeGuideOverlay() {
  const { guide, channel } = useController(SquareHomeController);
  const { isLoading } = useController(DiscoveryController);
  return (
    <FeatureGuideOverlay
      controller={guide}
      isReady={channel === squareChannels.discovery && !isLoading}
      steps={steps}
      completionText="社区广场核心入口已经介绍完毕，可以开始发现身边的新鲜事。"
      panelTopFromStep={4}
      spotlightMinHeights={{ 5: 0.34 }}
    />
  );
});
