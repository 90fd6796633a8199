import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { ProgressRing } from '@/app/core/widgets/progress_ring';
import { AlbumAlbumController } from '../controllers/album_album_controller';
import css from './album.module.css';

export const AlbumAlbumView = observer(function AlbumAlbumView() {
  const { composeProgress } = useController(AlbumAlbumController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="系统相册" />
      <div className={`grow ${css.opening}`}>
        {composeProgress === undefined ? (
          <>
            <i className="spin" />
            正在打开系统相册...
          </>
        ) : (
          <>
            <ProgressRing part={composeProgress} size={72}>
              <b className="num">{Math.floor(composeProgress * 100)}%</b>
            </ProgressRing>
            正在把选好的图片和视频合成一段视频
          </>
        )}
      </div>
    </div>
  );
});
