import { createRef, useState } from 'react';
import { FeatureGuideController } from '@/app/core/widgets/feature_guide_controller';
import { FeatureGuideOverlay } from '@/app/core/widgets/feature_guide_overlay';
import css from '../kit_view.module.css';

export const title = '新手引导';

const steps = [
  { label: '开始', title: '按钮', description: '点这里可以再看一遍。' },
  { label: '中间', title: '会变高的卡片', description: '点过的卡片会变高，亮处会跟着它。' },
  { label: '最后', title: '整个页面', description: '这样就介绍完了。' },
];

export default function Guide() {
  const [guide] = useState(
    () => new FeatureGuideController('kit_guide_completed', [createRef(), createRef(), createRef()]),
  );
  const [button, card, all] = guide.targets;
  return (
    <div className={css.stack} ref={all as React.Ref<HTMLDivElement>}>
      <button
        ref={button as React.Ref<HTMLButtonElement>}
        type="button"
        className="btn low"
        onClick={guide.start}
      >
        开始引导
      </button>
      <div ref={card as React.Ref<HTMLDivElement>} className="panel" style={{ width: 180, height: 90 }} />
      <FeatureGuideOverlay
        controller={guide}
        steps={steps}
        completionText="组件的引导已经介绍完毕。"
        panelTopFromStep={2}
      />
    </div>
  );
}
