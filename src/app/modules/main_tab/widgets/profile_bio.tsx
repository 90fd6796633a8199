import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef, useState } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { readAs } from '@/app/core/widgets/read_aloud';
import { MinePageController } from '../controllers/mine_page_controller';
import { truncateForMore } from './measure_bio';
import css from './profile_header.module.css';

/** One line of the bio, or up to three once it was opened. */
export const ProfileBio = observer(function ProfileBio() {
  const { displayBio, isBioExpanded, setBioOverflow, toggleBio } = useController(MinePageController);
  const line = useRef<HTMLParagraphElement>(null);
  const [width, setWidth] = useState(0);
  const [beginning, setBeginning] = useState<string>();

  useLayoutEffect(() => {
    const element = line.current as HTMLElement;
    const measure = () => setWidth(element.getBoundingClientRect().width);
    // The observer stays silent as long as the tab is out of sight.
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  useLayoutEffect(() => {
    const pen = document.createElement('canvas').getContext('2d');
    if (!pen || !line.current || width === 0) return;
    pen.font = getComputedStyle(line.current).font;
    const fits = (text: string) => !text.includes('\n') && pen.measureText(text).width <= width;
    const cut = truncateForMore(displayBio, fits);
    setBeginning(cut);
    setBioOverflow(cut !== undefined);
  }, [displayBio, width, setBioOverflow]);

  const isCut = beginning !== undefined;
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: all of the text is read aloud either way
    <p
      {...readAs(displayBio)}
      ref={line}
      className={css.bio}
      data-expanded={isBioExpanded || undefined}
      onClick={isCut ? toggleBio : undefined}
    >
      {isCut && !isBioExpanded ? beginning : displayBio}
      {isCut && <span>{isBioExpanded ? '  收起' : '......更多'}</span>}
    </p>
  );
});
