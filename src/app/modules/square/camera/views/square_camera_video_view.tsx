import { observer } from 'mobx-react-lite';
import { type CSSProperties, useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CameraView } from '@/app/core/widgets/camera/camera_view';
import { Icon } from '@/app/core/widgets/icon';
import { ProgressRing } from '@/app/core/widgets/progress_ring';
import { useBack } from '@/app/core/widgets/use_back';
import { FilmPreview } from '@/app/modules/album/widgets/film_preview';
import cross from '@/assets/images/icon_white_close.svg?raw';
import beauty from '@/assets/images/square_video_beauty.svg?raw';
import brighten from '@/assets/images/square_video_brightening.svg?raw';
import flip from '@/assets/images/square_video_change.svg?raw';
import note from '@/assets/images/square_video_music.svg?raw';
import none from '@/assets/images/square_video_none.svg?raw';
import sharpen from '@/assets/images/square_video_sharp.svg?raw';
import smooth from '@/assets/images/square_video_smooth.svg?raw';
import album from '@/assets/images/square_video_temp.webp';
import {
  lengths,
  SquareCameraVideoController,
  type Take,
} from '../controllers/square_camera_video_controller';
import { beauties, filmFilter, type Look, liveBlur, liveMatrices, templates } from '../film_looks';
import css from './square_camera_video_view.module.css';

const beautyIcons = [none, smooth, brighten, sharpen];

export const SquareCameraVideoView = observer(function SquareCameraVideoView() {
  const page = useController(SquareCameraVideoController);
  const { camera, isRecording, left, look, take, developed } = page;
  useBack(take !== undefined, page.backFromPreview);
  return (
    <div
      className={css.page}
      style={{ '--look': isPlain(look) ? undefined : 'url(#film-look)' } as CSSProperties}
    >
      <LiveLook look={look} />
      <CameraView camera={camera} />
      {take ? <VideoPreviewPage page={page} take={take} /> : <Controls page={page} />}
      {isRecording ? (
        <output className={`num ${css.left}`}>
          <i />
          {left}s
        </output>
      ) : (
        <button type="button" className={`press ${css.music}`} onClick={page.showMusicSelectSheet}>
          <Icon svg={note} />
          <span className="cut">{page.music?.name ?? '选择音乐'}</span>
        </button>
      )}
      {developed !== undefined && (
        <div className={css.developing} role="status">
          <ProgressRing part={developed} size={72}>
            <b className="num">{Math.floor(developed * 100)}%</b>
          </ProgressRing>
          视频生成中
        </div>
      )}
      <button type="button" className={`reach ${css.close}`} aria-label="关闭" onClick={() => nav.back()}>
        <Icon svg={cross} />
      </button>
    </div>
  );
});

/** The film as neighbours will see it. */
const VideoPreviewPage = observer(function Taken({
  page,
  take,
}: {
  page: SquareCameraVideoController;
  take: Take;
}) {
  return (
    <div className={css.taken}>
      <FilmPreview film={take.film} hasSound isCut isPaused={page.isChoosingMusic} onFailure={page.giveUp} />
      <footer>
        <PrimaryBtn text="上一步" plain="plainfill" size="big" onTap={page.backFromPreview} />
        <PrimaryBtn text="下一步" size="big" onTap={page.publishVideo} />
      </footer>
    </div>
  );
});

const Controls = observer(function Controls({ page }: { page: SquareCameraVideoController }) {
  const { camera, isRecording, length, look } = page;
  const [isBeautyOpen, setBeautyOpen] = useState(false);
  useBack(isBeautyOpen, () => setBeautyOpen(false));
  return (
    <>
      {!isRecording && (
        <button
          type="button"
          className={`${css.side} ${css.beauty}`}
          aria-expanded={isBeautyOpen}
          onClick={() => setBeautyOpen(!isBeautyOpen)}
        >
          <Icon svg={beauty} />
          美颜
        </button>
      )}
      <footer className={css.controls} data-recording={isRecording}>
        {isBeautyOpen && !isRecording && <BeautySheet look={look} onChange={page.setLook} />}
        <div className={css.templates}>
          {templates.map(({ name, image }, i) => (
            <button
              key={name}
              type="button"
              aria-pressed={i === look.template}
              onClick={() => page.setLook({ template: i })}
            >
              {image ? <img src={image} alt="" /> : <Icon svg={none} />}
              {name}
            </button>
          ))}
        </div>
        <div className={css.lengths}>
          {lengths.map((seconds) => (
            <button
              key={seconds}
              type="button"
              className="num"
              aria-pressed={seconds === length}
              onClick={() => page.selectDuration(seconds)}
            >
              {seconds}秒
            </button>
          ))}
        </div>
        <button type="button" className={css.side} onClick={() => nav.push('/album/album', { mode: 1 })}>
          <img src={album} alt="" />
          相册
        </button>
        <button
          type="button"
          className={css.record}
          aria-label={isRecording ? '停止录制' : '开始录制'}
          disabled={!camera.live}
          onClick={page.clickRecord}
        >
          <svg viewBox="0 0 80 80" aria-hidden="true">
            <circle cx="40" cy="40" r="37" />
            {isRecording && (
              <circle cx="40" cy="40" r="37" pathLength="1" style={{ animationDuration: `${length}s` }} />
            )}
          </svg>
          <i />
        </button>
        <button type="button" className={css.side} onClick={page.cameraChange}>
          <Icon svg={flip} />
          翻转
        </button>
      </footer>
    </>
  );
});

const isPlain = (look: Look) => !filmFilter(look);

/** Colours what the camera shows, as the film will look. */
const LiveLook = ({ look }: { look: Look }) => (
  <svg className={css.filter} aria-hidden="true">
    <filter id="film-look" colorInterpolationFilters="sRGB">
      {liveMatrices(look).map((values, i) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: always the same two
        <feColorMatrix key={i} type="matrix" values={values} />
      ))}
      {liveBlur(look) > 0 && <feGaussianBlur stdDeviation={liveBlur(look)} />}
    </filter>
  </svg>
);

const BeautySheet = ({ look, onChange }: { look: Look; onChange: (change: Partial<Look>) => void }) => (
  <div className={css.panel}>
    <div className={css.templates}>
      {beauties.map(({ name }, i) => (
        <button
          key={name}
          type="button"
          aria-pressed={i === look.beauty}
          onClick={() => onChange({ beauty: i })}
        >
          <Icon svg={beautyIcons[i] ?? none} />
          {name}
        </button>
      ))}
    </div>
    <label>
      强度
      <input
        type="range"
        min="0"
        max="100"
        value={Math.round(look.strength * 100)}
        disabled={look.beauty === 0}
        onChange={({ target }) => onChange({ strength: Number(target.value) / 100 })}
      />
      <span className="num">{Math.round(look.strength * 100)}</span>
    </label>
  </div>
);
