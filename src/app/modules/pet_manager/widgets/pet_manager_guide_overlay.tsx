import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { FeatureGuideController } from '@/app/core/widgets/feature_guide_controller';
import { FeatureGuideOverlay } from '@/app/core/widgets/feature_guide_overlay';
import { MainTabController } from '@/app/modules/main_tab/controllers/main_tab_controller';
import { guideKey, PetManagerController } from '../controllers/pet_manager_controller';
import { petManagerGuide } from '../views/pet_manager_guide';

/** Shows new residents around the assistant's tab, once nothing else lies above it. */
export const PetManagerGuideOverlay = observer(function PetManagerGuideOverlay() {
  const pet = useController(PetManagerController);
  const tabs = useController(MainTabController);
  const entry = useEntry();
  const [guide] = useState(() => {
    const { header, topCard, questions } = pet.guideTargets;
    const { centreButton, tabBar } = tabs.guideTargets;
    const targets = [header, topCard, questions, centreButton, tabBar];
    return new FeatureGuideController(guideKey, targets, pet.finishGuide);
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
