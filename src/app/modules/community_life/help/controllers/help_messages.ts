import type { Entry } from '@/app/core/navigation/entry';
import { once } from '@/app/core/utils/once';
import { PagedList } from '@/app/core/utils/paged_list';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import { addHelpComment, getHelpMessages, idIn } from '@/app/data/providers/mutual_help';

/** All comments on a request, or all who applied. */
export class HelpMessages {
  private readonly id;
  readonly isTalk: boolean;
  readonly text = new TextController();
  readonly list = new PagedList((page, size) => getHelpMessages(this.id, this.isTalk ? 3 : 2, page, size), {
    end: 'shortPage',
  });

  constructor({ args }: Entry) {
    this.id = idIn(args, 'circumId');
    this.isTalk = idIn(args, 'type') !== 2;
  }

  add = once(async () => {
    const text = this.text.text.trim();
    if (!text) return toast('评论不能为空');
    await addHelpComment(this.id, text);
    toast('评论成功');
    this.text.clear();
    await this.list.refresh();
  });
}
