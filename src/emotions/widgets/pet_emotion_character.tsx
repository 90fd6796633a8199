import { autorun } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { services } from '@/app/core/services';
import { EmotionController } from '../providers/emotion_controller';
import { Figure } from './figure';
import css from './pet_emotion_character.module.css';
import { play } from './scenes';

/** 小屿 in the mood of the answer: it rests, makes the mood's gesture, or talks. */
export const PetEmotionCharacter = observer(function PetEmotionCharacter({
  isTalking,
}: {
  isTalking: boolean;
}) {
  const [emotions] = useState(
    () => services.maybe(EmotionController) ?? services.put(EmotionController, new EmotionController()),
  );
  const box = useRef<HTMLSpanElement>(null);
  const [figure, setFigure] = useState<Figure>();
  const [seen, setSeen] = useState(true);

  useLayoutEffect(() => {
    if (!box.current) return;
    setFigure(new Figure(box.current));
    // Covered pages and hidden tabs stay mounted, but 小屿 doesn't move there.
    const watcher = new IntersectionObserver(([entry]) => setSeen(entry?.isIntersecting ?? true));
    watcher.observe(box.current);
    return () => watcher.disconnect();
  }, []);

  useEffect(() => {
    if (!figure || !seen) return;
    let stop = () => {};
    const end = autorun(
      () => {
        stop();
        stop = play(figure, emotions.currentEmotion, isTalking, emotions.showGesture);
      },
      // A tap turns `showGesture` off and on again. This runs once after both, so the gesture restarts without a pause.
      { scheduler: queueMicrotask },
    );
    return () => {
      end();
      stop();
    };
  }, [figure, emotions, isTalking, seen]);

  return (
    <span className={css.character} role="img" aria-label={`小屿，${emotions.currentEmotion.label}`}>
      <span ref={box} className={css.figure} data-still={!seen} />
    </span>
  );
});
