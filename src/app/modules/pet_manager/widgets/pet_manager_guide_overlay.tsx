import { observer } from 'mobx-react-lite';
import { type RefObject, useState } from 'react';
import { MainTabs } from '@/app/core/navigation/main_tabs';
import { useController } from '@/app/core/navigation/use_controller';
import { FeatureGuideController } from '@/app/core/widgets/feature_guide_controller';
import { FeatureGuideOverlay } from '@/app/core/widgets/feature_guide_overlay';
import { guideKey, PetManagerController } from '../controllers/pet_manager_controller';

/** The last two point at the tab bar, the others at the page. */
const steps = [
  {
    label: '定位与操作',
    title: '确认服务位置',
    description: '顶部展示当前位置、声音开关和更多操作，便于进入本地化宠物服务。',
  },
  {
    label: '功能切换',
    title: '宠物助手与我的聊天',
    description: '顶部卡片可在“宠物助手”和“我的聊天”之间切换，分别对应智能问答和会话记录。',
  },
  {
    label: '快捷问题',
    title: '快速发起对话',
    description: '底部问题卡片提供常用入口，可直接进入 AI 对话或查看推荐问题。',
  },
  {
    label: 'AI 总入口',
    title: '使用底部 AI 能力',
    description: '底部中央 AI 按钮是智能能力总入口，可快速进入助手、问答和推荐服务。',
  },
  {
    label: '底部导航',
    title: '当前位于宠物管家',
    description: '底部导航可切换健康、本地商圈、宠物管家、社区广场和我的，当前宠物管家为选中状态。',
  },
];

interface Props {
  /** What the first steps point at, in their order. */
  targets: RefObject<HTMLElement | null>[];
}

/** Shows new residents around the assistant's tab. */
export const PetManagerGuideOverlay = observer(function PetManagerGuideOverlay({ targets }: Props) {
  const pet = useController(PetManagerController);
  const tabs = useController(MainTabs);
  const [guide] = useState(() => {
    const { centreButton, tabArea } = tabs.guideTargets;
    return new FeatureGuideController(guideKey, [...targets, centreButton, tabArea], pet.finishGuide);
  });
  return (
    <FeatureGuideOverlay
      controller={guide}
      isReady={pet.topTab === 'assistant'}
      steps={steps}
      completionText="宠物管家核心入口已经介绍完毕，可以开始使用智能助手和宠物服务。"
      panelTopFromStep={2}
    />
  );
});
