import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import css from './album.module.css';

export const AlbumAlbumView = () => (
  <div className={`screen ${css.page}`}>
    <CommonAppBar title="系统相册" />
    <div className={`grow ${css.opening}`}>
      <i className="spin" />
      正在打开系统相册...
    </div>
  </div>
);
