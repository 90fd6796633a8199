import { autorun } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useEntry } from '@/app/core/navigation/use_controller';
import { EmotionController } from '@/emotions/providers/emotion_controller';
import { Figure } from './figure';
import css from './pet_emotion_character.module.css';
import { play } from './scenes';

/** 小屿 in the mood of the answer: it rests, makes the mood's gesture, or talks. */
export const PetEmotionCharacter = observer(function PetEmotionCharacter({
  isTalking,
}: {
  isTalking: boolean;
}) {
  const entry = useEntry();
  const [emotions] = useState(() => entry.maybe(EmotionController) ?? entry.put(EmotionController));
  const box = useRef<HTMLDivElement>(null);
  const [figure, setFigure] = useState<Figure>();
  const [seen, setSeen] = useState(true);

  useLayoutEffect(() => {
    if (!box.current) return;
    setFigure(new Figure(box.current));
    // Covered pages and hidden tabs keep their place, but 小屿 rests there.
    const watcher = new IntersectionObserver(([entry]) => setSeen(entry?.isIntersecting ?? true));
    watcher.observe(box.current);
    return () => watcher.disconnect();
  }, []);

  useEffect(() => {
    if (!figure || !seen) return;
    let stop = () => {};
    const end = autorun(() => {
      stop();
      stop = play(figure, emotions.currentEmotion, isTalking, emotions.showGesture);
    });
    return () => {
      end();
      stop();
    };
  }, [figure, emotions, isTalking, seen]);

  return (
    <div className={css.character} role="img" aria-label={`小屿，${emotions.currentEmotion.label}`}>
      <div ref={box} className={css.figure} data-still={!seen} />
    </div>
  );
});
