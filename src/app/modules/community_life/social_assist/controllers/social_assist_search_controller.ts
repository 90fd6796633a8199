import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { PagedList } from '@/app/core/utils/paged_list';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import { getSocialAssistHomeList } from '@/app/data/providers/community_life';
import { projectLists } from '../../open_lists';

export class SocialAssistSearchController {
  readonly text = new TextController();
  /** What was searched for last; typing alone changes no list. */
  word = '';
  readonly items = new PagedList((page, size) => getSocialAssistHomeList(page, size, this.word), {
    end: 'shortPage',
  });

  constructor(entry: Entry) {
    makeAutoObservable(this, {}, { autoBind: true });
    projectLists.follow(entry, async () => this.word && this.items.renew());
  }

  search() {
    const word = this.text.text.trim();
    if (!word) return toast('请输入搜索内容');
    this.word = word;
    this.items.reload();
  }
}
