import { makeAutoObservable } from 'mobx';
import { PagedList } from '@/app/core/utils/paged_list';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import { getSocialAssistHomeList } from '@/app/data/providers/community_life';

export class SocialAssistSearchController {
  readonly text = new TextController();
  /** What was searched for last; typing alone changes no list. */
  word = '';
  readonly items = new PagedList((page, size) => getSocialAssistHomeList(page, size, this.word), {
    end: 'shortPage',
  });

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  search() {
    const word = this.text.text.trim();
    if (!word) return toast('请输入搜索内容');
    this.word = word;
    this.items.reload();
  }
}
