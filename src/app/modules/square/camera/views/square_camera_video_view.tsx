import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { CameraView } from '@/app/core/widgets/camera/camera_view';
import { Icon } from '@/app/core/widgets/icon';
import cross from '@/assets/images/icon_white_close.svg?raw';
import flip from '@/assets/images/square_video_change.svg?raw';
import album from '@/assets/images/square_video_temp.webp';
import { lengths, SquareCameraVideoController } from '../controllers/square_camera_video_controller';
import css from './square_camera_video_view.module.css';

export const SquareCameraVideoView = observer(function SquareCameraVideoView() {
  const page = useController(SquareCameraVideoController);
  const { camera, isRecording, length, left } = page;
  return (
    <CameraView camera={camera}>
      <button type="button" className={`reach ${css.close}`} aria-label="关闭" onClick={() => nav.back()}>
        <Icon svg={cross} />
      </button>
      {isRecording && (
        <output className={`num ${css.left}`}>
          <i />
          {left}s
        </output>
      )}
      <footer className={css.controls} data-recording={isRecording}>
        <div className={css.lengths}>
          {lengths.map((seconds) => (
            <button
              key={seconds}
              type="button"
              className="num"
              aria-pressed={seconds === length}
              onClick={() => page.setLength(seconds)}
            >
              {seconds}秒
            </button>
          ))}
        </div>
        <button type="button" className={css.side} onClick={() => nav.push('/album/album')}>
          <img src={album} alt="" />
          相册
        </button>
        <button
          type="button"
          className={css.record}
          aria-label={isRecording ? '停止录制' : '开始录制'}
          disabled={!camera.live}
          onClick={page.press}
        >
          <svg viewBox="0 0 80 80" aria-hidden="true">
            <circle cx="40" cy="40" r="37" />
            {isRecording && (
              <circle cx="40" cy="40" r="37" pathLength="1" style={{ animationDuration: `${length}s` }} />
            )}
          </svg>
          <i />
        </button>
        <button type="button" className={css.side} onClick={page.switchLens}>
          <Icon svg={flip} />
          翻转
        </button>
      </footer>
    </CameraView>
  );
});
