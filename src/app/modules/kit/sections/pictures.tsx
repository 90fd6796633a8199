import { useState } from 'react';
import { once } from '@/app/core/utils/once';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { Carousel } from '@/app/core/widgets/carousel';
import { PictureField } from '@/app/core/widgets/picture/picture_field';
import { PictureGrid } from '@/app/core/widgets/picture/picture_grid';
import { PictureList } from '@/app/core/widgets/picture/picture_list';
import { PictureViewer, showPictures } from '@/app/core/widgets/picture/picture_viewer';
import { toast } from '@/app/core/widgets/toast';
import { FileModel } from '@/app/data/models/file_model';
import banner from '@/assets/images/bg_banner_custommall.webp';
import charity from '@/assets/images/bg_charity_01.webp';
import house from '@/assets/images/bg_house.webp';
import css from '../kit_view.module.css';

export const title = '图片';

const banners = [banner, charity, house];

/** One is there already, as in a form that changes a record. */
function newPictures() {
  const pictures = new PictureList();
  pictures.fill([FileModel.fromJson({ url: '/files/pets/cat.webp' })]);
  return pictures;
}

export default function Pictures() {
  const [pictures] = useState(newPictures);
  const [submit] = useState(() => once(async () => toast(`共${(await pictures.upload()).length}张图片`)));
  return (
    <div className={css.stack}>
      <PictureField pictures={pictures} />
      <PrimaryBtn text="提交图片" onTap={submit} />
      <PictureGrid pictures={banners} labels={['商城', '公益']} />
      <PrimaryBtn text="查看大图" look="line" onTap={() => showPictures(banners, 1)} />
      <Carousel loop autoplay>
        {banners.map((url) => (
          <img key={url} src={url} alt="" style={{ height: 160, objectFit: 'cover' }} />
        ))}
      </Carousel>
      <div style={{ height: 260 }}>
        <PictureViewer pictures={banners} />
      </div>
    </div>
  );
}
