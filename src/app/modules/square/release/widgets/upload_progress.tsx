import { observer } from 'mobx-react-lite';
import type { FilmUpload } from '../controllers/film_upload';
import css from './upload_progress.module.css';

/** How far a film is; once all is sent, the server still has work to do with it. */
export const UploadProgress = observer(function UploadProgress({ upload }: { upload: FilmUpload }) {
  const { isAllSent } = upload;
  const percent = `${Math.floor(upload.progress * 100)}%`;
  return (
    <div className={css.dialog}>
      <b>
        {isAllSent ? '服务器处理中，请稍候' : '视频上传中'}
        {isAllSent && <i className="spin" />}
      </b>
      <div className={css.track} role="progressbar" aria-label="上传进度" aria-valuetext={percent}>
        <i style={{ width: percent }} />
      </div>
      <span className="num">{percent}</span>
    </div>
  );
});
