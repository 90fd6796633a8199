import { makeAutoObservable, observableShallow } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { once } from '@/app/core/utils/once';
import { mayLeave } from '@/app/core/widgets/may_leave';
import { editPicture } from '@/app/core/widgets/picture/edit_picture';

/** Lets the resident crop, draw on and write on the chosen pictures. */
export class AlbumImgController {
  files: File[];
  /** Index of the picture that is shown large. */
  chosen = 0;

  constructor(private readonly entry: Entry<'/album/img'>) {
    this.files = entry.args.files;
    makeAutoObservable(this, { files: observableShallow }, { autoBind: true });
    const isEdited = () => this.files.some((file, i) => file !== entry.args.files[i]);
    entry.onBack = () => mayLeave(isEdited(), '图片的修改还没有保存', '继续编辑');
  }

  setSelectedIndex(place: number) {
    this.chosen = place;
  }

  private edit = once(async (tool: '裁剪' | '画笔') => {
    const { chosen } = this;
    const edited = this.files[chosen] && (await editPicture(this.files[chosen], tool));
    if (edited) this.files[chosen] = edited;
  });

  crop() {
    this.edit('裁剪');
  }

  mark() {
    this.edit('画笔');
  }

  editNextStep() {
    this.entry.close([...this.files]);
  }
}
