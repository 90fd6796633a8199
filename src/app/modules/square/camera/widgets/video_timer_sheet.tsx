import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { lengths, type SquareCameraVideoController } from '../controllers/square_camera_video_controller';
import css from './camera_sheets.module.css';

interface Props {
  page: SquareCameraVideoController;
  close: () => void;
}

/** Lets the resident choose the length of the film. */
export const showVideoTimerSheet = (page: SquareCameraVideoController) =>
  nav.sheet((close) => <VideoTimerSheet page={page} close={close} />, { undimmed: true });

const VideoTimerSheet = observer(function VideoTimerSheet({ page, close }: Props) {
  return (
    <div className={css.sheet}>
      <div className={css.row}>
        <h2>倒计时</h2>
        <div className={css.lengths}>
          {lengths.map((seconds) => (
            <button
              key={seconds}
              type="button"
              className="num"
              aria-pressed={seconds === page.length}
              onClick={() => page.selectDuration(seconds)}
            >
              {seconds}s
            </button>
          ))}
        </div>
      </div>
      <PrimaryBtn text="开始拍摄" size="big" onTap={() => close()} />
    </div>
  );
});
