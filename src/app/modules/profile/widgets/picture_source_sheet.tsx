import { nav } from '@/app/core/navigation/navigator';
import css from './picture_source_sheet.module.css';

type Source = 'camera' | 'album';

/** Asks where to get a new picture from. Resolves to undefined when it is cancelled. */
export const askPictureSource = () =>
  nav.sheet<Source>((close) => (
    <div className={css.sheet}>
      <button type="button" className="press" onClick={() => close('camera')}>
        拍照
      </button>
      <button type="button" className="press" onClick={() => close('album')}>
        从相册选择
      </button>
      <button type="button" className="press" onClick={() => close()}>
        取消
      </button>
    </div>
  ));
