import { observer } from 'mobx-react-lite';
import type { CSSProperties } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CameraView } from '@/app/core/widgets/camera/camera_view';
import { Icon } from '@/app/core/widgets/icon';
import { ProgressRing } from '@/app/core/widgets/progress_ring';
import { useBack } from '@/app/core/widgets/use_back';
import { FilmPreview } from '@/app/modules/album/widgets/film_preview';
import favorite from '@/assets/images/favorite.svg?raw';
import cross from '@/assets/images/icon_white_close.svg?raw';
import beauty from '@/assets/images/square_video_beauty.svg?raw';
import flip from '@/assets/images/square_video_change.svg?raw';
import note from '@/assets/images/square_video_music.svg?raw';
import none from '@/assets/images/square_video_none.svg?raw';
import album from '@/assets/images/square_video_temp.webp';
import { SquareCameraVideoController, type Take } from '../controllers/square_camera_video_controller';
import { filmFilter, type Look, liveBlur, liveMatrices, templates } from '../film_looks';
import css from './square_camera_video_view.module.css';

interface Shown {
  page: SquareCameraVideoController;
}

export const SquareCameraVideoView = observer(function SquareCameraVideoView() {
  const page = useController(SquareCameraVideoController);
  const { look, take, effectProgress } = page;
  useBack(take !== undefined, page.backFromPreview);
  return (
    <div
      className={css.page}
      style={{ '--look': isPlain(look) ? undefined : 'url(#film-look)' } as CSSProperties}
    >
      <button type="button" className={`reach ${css.close}`} aria-label="关闭" onClick={() => nav.back()}>
        <Icon svg={cross} />
      </button>
      <LiveLook look={look} />
      {take ? <VideoPreviewPage page={page} take={take} /> : <VideoShow page={page} />}
      <button type="button" className={`press ${css.music}`} onClick={() => page.showMusicSelectSheet()}>
        <Icon svg={note} />
        <span className="cut">{page.music?.name ?? '选择音乐'}</span>
      </button>
      {effectProgress !== undefined && (
        <div className={css.developing} role="status">
          <ProgressRing part={effectProgress} size={72}>
            <b className="num">{Math.floor(effectProgress * 100)}%</b>
          </ProgressRing>
          视频生成中
        </div>
      )}
    </div>
  );
});

/** The film as neighbours will see it. */
const VideoPreviewPage = observer(function VideoPreviewPage({ page, take }: Shown & { take: Take }) {
  return (
    <>
      <div className={css.show}>
        <FilmPreview
          film={take.film}
          hasSound
          isCut
          isPaused={page.isChoosingMusic}
          onFailure={page.giveUp}
        />
      </div>
      <footer className={css.bar}>
        <PrimaryBtn text="上一步" look="soft" size="big" onTap={page.backFromPreview} />
        <PrimaryBtn text="下一步" size="big" onTap={page.publishVideo} />
      </footer>
    </>
  );
});

const VideoShow = ({ page }: Shown) => (
  <>
    <div className={css.show}>
      <CameraView camera={page.camera} />
    </div>
    <RightOp page={page} />
    <PlayerLine page={page} />
    <VideoBottomBar page={page} />
  </>
);

const RightOp = observer(function RightOp({ page }: Shown) {
  const { isRecording, left } = page;
  return (
    <aside className={css.right}>
      <button type="button" onClick={page.cameraChange}>
        <Icon svg={flip} />
        翻转
      </button>
      <button type="button" data-recording={isRecording} onClick={page.setTimer}>
        <b className="num">{left}s</b>
        {isRecording ? '录制中' : '倒计时'}
      </button>
      <button type="button" onClick={page.showBeautySheet}>
        <Icon svg={beauty} />
        美颜
      </button>
    </aside>
  );
});

const PlayerLine = observer(function PlayerLine({ page }: Shown) {
  const { camera, isRecording, length, look } = page;
  return (
    <div className={css.line}>
      <button
        type="button"
        onClick={() => page.setLook({ template: (look.template + 1) % templates.length })}
      >
        <Thumb template={look.template} />
        模版
      </button>
      <button
        type="button"
        className={css.record}
        data-recording={isRecording}
        aria-label={isRecording ? '停止录制' : '开始录制'}
        data-deliberate={isRecording}
        disabled={!camera.live && !camera.error}
        onClick={page.clickRecord}
      >
        <svg viewBox="0 0 80 80" aria-hidden="true">
          <circle cx="40" cy="40" r="37" />
          {isRecording && (
            <circle
              cx="40"
              cy="40"
              r="37"
              pathLength="1"
              style={{ '--length': `${length}s` } as CSSProperties}
            />
          )}
        </svg>
        <i />
      </button>
      <button type="button" disabled={isRecording} onClick={() => nav.push('/album/album', { mode: 1 })}>
        <img src={album} alt="" />
        相册
      </button>
    </div>
  );
});

const VideoBottomBar = observer(function VideoBottomBar({ page }: Shown) {
  return (
    <footer className={css.bar}>
      <button type="button" className={css.kept} onClick={() => page.showMusicSelectSheet(2)}>
        <Icon svg={favorite} />
        收藏
      </button>
      <div className={css.templates}>
        {templates.map(({ name }, i) => (
          <button
            key={name}
            type="button"
            aria-label={name}
            aria-pressed={i === page.look.template}
            onClick={() => page.setLook({ template: i })}
          >
            <Thumb template={i} />
          </button>
        ))}
      </div>
    </footer>
  );
});

const Thumb = ({ template }: { template: number }) => {
  const image = templates[template]?.image;
  return image ? <img src={image} alt="" /> : <Icon svg={none} color="currentColor" />;
};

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
