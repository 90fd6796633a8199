/*
 * Lays out the assistant's home: a header, a strip and a top card above either the assistant's or
 * the chat's content, as `topTab` says. It also tells the controller when the page comes into view
 * and leaves it.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { PetManagerController } from '../controllers/pet_manager_controller';
import { AssistantHome } from '../widgets/assistant_home';
import { ChatHome } from '../widgets/chat_home';
import { HomeHeader } from '../widgets/home_header';
import { PetManagerGuideOverlay } from '../widgets/pet_manager_guide_overlay';
import { TopCard } from '../widgets/top_card';
import { WakeStrip } from '../widgets/wake_strip';
import css from './pet_manager_home_view.module.css';

/** The assistant's home. Among the tabs, `active` says whether it is the one in view. */
export const PetManagerHomeView = observer(function PetManagerHomeView({
  active = true,
}: {
  active?: boolean;
}) {
  const pet = useController(PetManagerController);
  const entry = useEntry();
  // These refs give the guide overlay its targets. `questions` is only passed to AssistantHome, so
  // it has no element while the chat content is shown.
  const header = useRef<HTMLElement>(null);
  const topCard = useRef<HTMLElement>(null);
  const questions = useRef<HTMLElement>(null);
  useEffect(() => {
    // Each `show` is paired with a `hide` for the same entry, run when the tab loses its place or
    // the page goes away. An inactive page does neither.
    if (!active) return;
    pet.show(entry);
    return () => pet.hide(entry);
  }, [pet, entry, active]);

  return (
    <div className={`air ${css.home}`}>
      <HomeHeader ref={header} />
      <WakeStrip />
      <TopCard ref={topCard} />
      {pet.topTab === 'assistant' ? <AssistantHome questions={questions} /> : <ChatHome />}
      {active && entry.name === '/main/tab' && (
        <PetManagerGuideOverlay targets={[header, topCard, questions]} />
      )}
    </div>
  );
});
