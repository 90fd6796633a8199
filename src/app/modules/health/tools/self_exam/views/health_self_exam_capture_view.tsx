import { observer } from 'mobx-react-lite';
import { useId } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { fileAddress } from '@/app/core/utils/file_address';
import { CameraView } from '@/app/core/widgets/camera/camera_view';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { length } from '@/app/core/widgets/length';
import { Switch } from '@/app/core/widgets/switch';
import flip from '@/assets/images/flip_camera_icon.svg?raw';
import album from '@/assets/images/health_family_scan_tab_album.svg?raw';
import { HealthSelfExamCaptureController } from '../controllers/health_self_exam_capture_controller';
import { examWords } from '../exams';
import { outlines } from '../widgets/outlines';
import { useSteadyPicture } from '../widgets/use_steady_picture';
import css from './health_self_exam_capture_view.module.css';

export const HealthSelfExamCaptureView = observer(function HealthSelfExamCaptureView() {
  const page = useController(HealthSelfExamCaptureController);
  const {
    exam,
    camera,
    photo,
    autoDetectEnabled,
    updateAutoDetect,
    pickFromGallery,
    capturePhoto,
    openRecordList,
  } = page;
  const { title, part } = examWords[exam];
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title={title}
        backgroundColor="none"
        titleColor="#fff"
        actions={
          <button type="button" onClick={openRecordList}>
            记录
          </button>
        }
      />
      <div className={css.automatic}>
        检测{part}自动检测
        <Switch label="自动拍照" checked={autoDetectEnabled} onChange={updateAutoDetect} />
      </div>
      <div className={`grow ${css.middle}`}>
        <Preview />
        {photo ? <Report /> : <p>请在光线充足处把{part}放进轮廓里，保持不动</p>}
      </div>
      <div className={css.tools}>
        <button type="button" onClick={pickFromGallery}>
          <Icon svg={album} color="#fff" />
          相册上传
        </button>
        <button
          type="button"
          className={css.shutter}
          aria-label="拍照"
          disabled={photo !== undefined}
          onClick={() => capturePhoto(false)}
        />
        <button type="button" disabled={photo !== undefined} onClick={camera.switchLens}>
          <Icon svg={flip} color="#fff" />
          翻转相机
        </button>
      </div>
    </div>
  );
});

const Preview = observer(function Preview() {
  const { exam, camera, photo, isWatching, capturePhoto, openCamera } = useController(
    HealthSelfExamCaptureController,
  );
  useSteadyPicture(camera, isWatching, () => capturePhoto(true));
  const clip = useId();
  const { width, height, path } = outlines[exam];
  return (
    <div
      className={css.frame}
      style={{ width: length(width), height: length(height) }}
      data-held={Boolean(photo)}
    >
      <div className={css.seen} style={{ clipPath: `url(#${clip})` }}>
        {photo && <img src={fileAddress(photo)} alt="拍摄的照片" />}
        {!photo && camera.isOn && <CameraView camera={camera} retryText="重新授权/重试" />}
        {!photo && !camera.isOn && (
          <button type="button" className="btn low" onClick={openCamera}>
            打开相机
          </button>
        )}
      </div>
      <svg viewBox="0 0 1 1" preserveAspectRatio="none" aria-hidden="true">
        <clipPath id={clip} clipPathUnits="objectBoundingBox">
          <path d={path} />
        </clipPath>
        <path className={css.glow} d={path} />
        <path d={path} />
      </svg>
    </div>
  );
});

const Report = observer(function Report() {
  const { generateReport, retake, isReported, openRecordList } = useController(
    HealthSelfExamCaptureController,
  );
  return (
    <div className={css.report}>
      <button type="button" className="btn quiet" onClick={retake}>
        重新拍摄
      </button>
      <button
        type="button"
        className="btn"
        aria-busy={generateReport.isRunning}
        onClick={isReported ? openRecordList : generateReport}
      >
        {generateReport.isRunning ? '生成中...' : isReported ? '查看报告' : '立即生成'}
      </button>
    </div>
  );
});
