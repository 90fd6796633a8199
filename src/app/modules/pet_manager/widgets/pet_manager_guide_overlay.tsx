import { observer } from 'mobx-react-lite';
import { type RefObject, useEffect, useState } from 'react';
import { MainTabs } from '@/app/core/navigation/main_tabs';
import { nav } from '@/app/core/navigation/navigator';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { FeatureGuideController } from '@/app/core/widgets/feature_guide_controller';
import { FeatureGuideOverlay } from '@/app/core/widgets/feature_guide_overlay';
import { guideKey, PetManagerController } from '../controllers/pet_manager_controller';
import { petManagerGuide } from '../views/pet_manager_guide';

interface Props {
  /** What the first steps point at, in their order. */
  targets: RefObject<HTMLElement | null>[];
}

/** Shows new residents around the assistant's tab, once nothing else lies above it. */
export const PetManagerGuideOverlay = observer(function PetManagerGuideOverlay({ targets }: Props) {
  const pet = useController(PetManagerController);
  const tabs = useController(MainTabs);
  const entry = useEntry();
  const [guide] = useState(() => {
    const { centreButton, tabArea } = tabs.guideTargets;
    return new FeatureGuideController(guideKey, [...targets, centreButton, tabArea], pet.finishGuide);
  });
  const isFree = pet.topTab === 'assistant' && nav.top === entry && entry.phase === 'settled';
  useEffect(() => {
    if (isFree) guide.maybeStart();
  }, [guide, isFree]);
  return (
    <FeatureGuideOverlay
      controller={guide}
      steps={petManagerGuide.steps}
      completionText={petManagerGuide.completion}
      panelTopFromStep={2}
    />
  );
});
