import { makeAutoObservable } from 'mobx';
import { once } from '@/app/core/utils/once';
import type { TextController } from '@/app/core/widgets/element/text_controller';
import type { PictureList } from '@/app/core/widgets/picture/picture_list';
import { toast } from '@/app/core/widgets/toast';
import { optimizedTextLayout } from '@/app/data/providers/ai';

/** Has the server improve the wording of a text. The resident can restore their own text afterwards. */
export class Wording {
  private own?: string = undefined;
  private better = '';

  constructor(
    private readonly text: TextController,
    /** The first picture is sent along, as a hint to what the text is about. */
    private readonly pictures?: PictureList,
    private readonly onWritten = () => {},
  ) {
    makeAutoObservable<this, 'onWritten'>(this, { onWritten: false }, { autoBind: true });
  }

  /** True until the improved text is edited. */
  get canRestore() {
    return this.own !== undefined && this.text.text === this.better;
  }

  onAiOptimize = once(async () => {
    const before = this.text.text;
    const first = this.pictures?.items[0];
    const picture = first?.uploaded?.url ?? '';
    if (!before.trim() && !picture) {
      if (first && !first.hasFailed) return toast('图片正在上传，请稍候');
      return toast(this.pictures ? '请输入描述或上传图片' : '请输入描述');
    }
    const better = await optimizedTextLayout(before.trim(), picture);
    if (!better || better === before) return toast(before.trim() ? '已经写得很好了' : '操作失败，请重试');
    // Keeps the resident's own words, not an earlier improvement. They may have added some while they waited.
    if (!this.canRestore) this.own = this.text.text;
    this.better = better;
    this.write(better);
    return toast('优化成功');
  });

  restore() {
    this.write(this.own ?? '');
    this.own = undefined;
  }

  private write(text: string) {
    this.text.text = text;
    this.onWritten();
  }
}
