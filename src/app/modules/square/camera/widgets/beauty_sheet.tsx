import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { Icon } from '@/app/core/widgets/icon';
import { Slider } from '@/app/core/widgets/slider';
import brighten from '@/assets/images/square_video_brightening.svg?raw';
import none from '@/assets/images/square_video_none.svg?raw';
import sharpen from '@/assets/images/square_video_sharp.svg?raw';
import smooth from '@/assets/images/square_video_smooth.svg?raw';
import type { SquareCameraVideoController } from '../controllers/square_camera_video_controller';
import { beauties } from '../film_looks';
import css from './camera_sheets.module.css';

const icons = [none, smooth, brighten, sharpen];

/** Lets the resident choose a beauty effect and its strength. The live picture shows both at once. */
export const showBeautySheet = (page: SquareCameraVideoController) =>
  nav.sheet(() => <BeautySheet page={page} />, { undimmed: true });

const BeautySheet = observer(function BeautySheet({ page }: { page: SquareCameraVideoController }) {
  const { beauty, strength } = page.look;
  const percent = Math.round(strength * 100);
  return (
    <div className={css.sheet}>
      <header>
        <h2>美颜</h2>
        <button type="button" className="reach" onClick={() => page.setLook({ beauty: 0, strength: 0 })}>
          重置
        </button>
      </header>
      <div className={css.row}>
        强度
        <Slider
          name="强度"
          value={percent}
          disabled={beauty === 0}
          onChange={(value) => page.setLook({ strength: value / 100 })}
        />
        <span className="num">{percent}</span>
      </div>
      <div className={css.looks}>
        {beauties.map(({ name }, i) => (
          <button
            key={name}
            type="button"
            aria-pressed={i === beauty}
            onClick={() => page.setLook({ beauty: i })}
          >
            <Icon svg={icons[i] ?? none} color="currentColor" />
            {name}
          </button>
        ))}
      </div>
    </div>
  );
});
