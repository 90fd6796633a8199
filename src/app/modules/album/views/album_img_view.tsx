import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { fileAddress } from '@/app/core/utils/file_address';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { EmptyState } from '@/app/core/widgets/states';
import crop from '@/assets/images/img_cropper.svg?raw';
import write from '@/assets/images/img_txt.svg?raw';
import { AlbumImgController } from '../controllers/album_img_controller';
import css from './album_img_view.module.css';

export const AlbumImgView = observer(function AlbumImgView() {
  const page = useController(AlbumImgController);
  const { files, chosen } = page;
  const shown = files[chosen];
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="系统相册" />
      <div className={`grow ${css.picture}`}>
        {shown ? <img src={fileAddress(shown)} alt="" /> : <EmptyState text="未选择图片" />}
      </div>
      <footer className={css.panel}>
        {files.length > 1 && (
          <div className={css.strip}>
            {files.map((file, i) => (
              <button
                // biome-ignore lint/suspicious/noArrayIndexKey: each keeps its place
                key={i}
                type="button"
                aria-label={`第${i + 1}张图片`}
                aria-pressed={i === chosen}
                onClick={() => page.setSelectedIndex(i)}
              >
                <img src={fileAddress(file)} alt="" />
              </button>
            ))}
          </div>
        )}
        <div className={css.tools}>
          <button type="button" disabled={!shown} onClick={page.crop}>
            <Icon svg={crop} />
            裁剪
          </button>
          <button type="button" disabled={!shown} onClick={page.mark}>
            <Icon svg={write} />
            标注
          </button>
          <PrimaryBtn text="下一步" size="big" onTap={page.editNextStep} />
        </div>
      </footer>
    </div>
  );
});
