import { observer } from 'mobx-react-lite';
import { type CSSProperties, useEffect } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { usePageVisible } from '@/app/core/widgets/use_page_visible';
import type { MusicModel } from '@/app/data/models/music_model';
import { MusicCut } from '../controllers/music_cut';
import type { FilmMusic } from '../film_music';
import css from './music_cut_sheet.module.css';

/** Lets the resident cut a part out of a piece; undefined when the sheet is closed without a choice. */
export async function showMusicCutSheet(piece: MusicModel): Promise<FilmMusic | undefined> {
  const cut = new MusicCut(piece);
  try {
    return await nav.sheet<FilmMusic>((close) => <MusicCutSheet cut={cut} close={close} />, {
      pullable: false,
    });
  } finally {
    cut.stop();
  }
}

const heights = [
  10, 18, 8, 22, 13, 26, 11, 19, 28, 9, 16, 24, 12, 30, 17, 10, 25, 14, 20, 8, 27, 13, 22, 16, 29, 11, 18, 24,
  12, 21, 9, 15, 23, 10, 18, 13, 25, 8, 16, 20, 11, 24, 9, 17,
];
/** A decorative waveform, the same for all music. */
const wave = heights.map((height, i) => `M${i * 10 + 5} ${18 - height / 2}v${height}`).join('');

const MusicCutSheet = observer(function MusicCutSheet({
  cut,
  close,
}: {
  cut: MusicCut;
  close: Close<FilmMusic>;
}) {
  const { piece, start, end, play, stop } = cut;
  const isVisible = usePageVisible();
  useEffect(() => {
    if (!isVisible) return;
    play();
    return stop;
  }, [isVisible, play, stop]);
  const { isRunning } = cut.confirmMusicCut;
  const part = (second: number) => second / piece.seconds;
  const confirm = async () => {
    const music = await cut.confirmMusicCut();
    if (music) close(music);
  };
  return (
    <div className={css.sheet}>
      <header>
        <button type="button" onClick={() => close()}>
          取消
        </button>
        <h2 className="cut">{piece.name}</h2>
        <button type="button" aria-busy={isRunning} onClick={confirm}>
          {isRunning ? '处理中' : '完成'}
        </button>
      </header>
      <div className={css.strip} style={{ '--start': part(start), '--end': part(end) } as CSSProperties}>
        <Wave />
        <Wave className={css.chosen} />
        <i className={css.frame} />
        <Edge name="开始" value={start} max={piece.seconds} onChange={cut.changeMusicCutStart} />
        <Edge name="结束" value={end} max={piece.seconds} onChange={cut.changeMusicCutEnd} />
      </div>
      <p className={`num ${css.length}`}>
        已选{end - start}秒
        <span>
          {timeText(start)} - {timeText(end)}
        </span>
      </p>
    </div>
  );
});

const Wave = ({ className }: { className?: string }) => (
  <svg className={className} viewBox="0 0 440 36" preserveAspectRatio="none" aria-hidden="true">
    <path d={wave} />
  </svg>
);

interface EdgeProps {
  name: string;
  value: number;
  max: number;
  onChange: (second: number) => void;
}

const Edge = ({ name, value, max, onChange }: EdgeProps) => (
  <input
    type="range"
    aria-label={name}
    aria-valuetext={timeText(value)}
    min={0}
    max={max}
    value={value}
    onChange={({ target }) => onChange(Number(target.value))}
  />
);

/** "01:05"; from an hour on, the minutes go on beyond 60. */
export const timeText = (seconds: number) =>
  [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
