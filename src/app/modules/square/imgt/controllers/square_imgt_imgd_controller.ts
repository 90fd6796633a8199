import { makeAutoObservable, observableRef } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { once } from '@/app/core/utils/once';
import type { Comments } from '@/app/core/widgets/square/comments';
import { toast } from '@/app/core/widgets/toast';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { getImgtDetail } from '@/app/data/providers/imgt';
import { savePicture } from '../save_picture';

/** The pictures of a post, one at a time. */
export class SquareImgtImgdController {
  imgtDetail: ImgtItemModel;
  currentPage: number;
  readonly comments: Comments;

  constructor({ args: { detail, initialPage, comments } }: Entry<'/square/imgt/imgd'>) {
    this.imgtDetail = detail;
    this.currentPage = initialPage;
    this.comments = comments;
    makeAutoObservable(this, { imgtDetail: observableRef }, { autoBind: true });
  }

  onImagePageChanged(page: number) {
    this.currentPage = page;
  }

  refreshData = once(async () => {
    this.imgtDetail = await getImgtDetail(this.imgtDetail.id);
  });

  downloadImage = once(async () => {
    const { imagesList } = this.imgtDetail;
    const picture = imagesList[Math.min(this.currentPage, imagesList.length - 1)];
    if (picture) await savePicture(picture);
    else toast('暂无可保存的图片');
  });
}
