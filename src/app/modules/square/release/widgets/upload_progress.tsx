import { observer } from 'mobx-react-lite';
import type { FilmUpload } from '../controllers/film_upload';
import css from './upload_progress.module.css';

const steps = { preparing: '视频处理中', sending: '视频上传中', waiting: '服务器处理中，请稍候' };

/** The progress of a film's upload. */
export const UploadProgress = observer(function UploadProgress({ upload }: { upload: FilmUpload }) {
  const { step } = upload;
  const percent = `${Math.floor(upload.progress * 100)}%`;
  return (
    <div className={css.dialog}>
      <b>
        {steps[step]}
        {step !== 'sending' && <i className="spin" />}
      </b>
      <div className={css.track} role="progressbar" aria-label="上传进度" aria-valuetext={percent}>
        <i style={{ width: percent }} />
      </div>
      <span className="num">{percent}</span>
    </div>
  );
});
