import { observer } from 'mobx-react-lite';
import type { Ref } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { tellSize } from '@/app/core/theme/tell_size';
import { Icon } from '@/app/core/widgets/icon';
import arrow from '@/assets/images/arrow_right.svg?raw';
import peek from '@/assets/images/pet/ic_mascot_peek.webp';
import shadow from '@/assets/images/pet/ic_mascot_shadow.webp';
import { EmotionController } from '@/emotions/providers/emotion_controller';
import { PetEmotionCharacter } from '@/emotions/widgets/pet_emotion_character';
import { PetManagerController } from '../controllers/pet_manager_controller';
import css from './assistant_home.module.css';

/** 小屿, and below it the suggested questions. */
export const AssistantHome = observer(function AssistantHome({ questions }: { questions: Ref<HTMLElement> }) {
  const pet = useController(PetManagerController);
  const emotions = useController(EmotionController);
  return (
    <>
      <div ref={tellSize} className={css.stage}>
        <button type="button" className={css.character} onClick={() => emotions.setEmotionWithGesture()}>
          <img src={shadow} alt="" />
          <PetEmotionCharacter isTalking={pet.speech.isSpeechOutputActive} />
        </button>
      </div>
      <section ref={questions} className={css.guess}>
        <header>
          <img src={peek} alt="" />
          <b>Hello～ 您是不是想问：</b>
        </header>
        {pet.guessQuestions.map((question) => (
          <GuessItem key={question} text={question} onTap={() => pet.openAssistant(question)} />
        ))}
        <GuessItem
          text="没有想问的问题，点击这里与宠物助手对话吧"
          isDimmed
          onTap={() => pet.openAssistant()}
        />
      </section>
    </>
  );
});

interface GuessItemProps {
  text: string;
  isDimmed?: boolean;
  onTap: () => void;
}

const GuessItem = ({ text, isDimmed, onTap }: GuessItemProps) => (
  <button type="button" className={`reach ${css.ask}`} data-dimmed={isDimmed} onClick={onTap}>
    <span className="grow cut">{text}</span>
    <Icon svg={arrow} />
  </button>
);
