import type { Entry } from '@/app/core/navigation/entry';
import { comingSoon } from '@/app/core/utils/coming_soon';
import { once } from '@/app/core/utils/once';
import { PagedList } from '@/app/core/utils/paged_list';
import { TabLists } from '@/app/core/utils/tab_lists';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { toast } from '@/app/core/widgets/toast';
import type { SocialAssistModel } from '@/app/data/models/social_assist';
import {
  getSocialAssistRecords,
  offShelfSocialAssist,
  type SocialAssistRecordTab,
} from '@/app/data/providers/community_life';
import { projectLists } from '../../open_lists';

const listOf = (tab: SocialAssistRecordTab) =>
  new PagedList((page, size) => getSocialAssistRecords(tab, page, size), { end: 'shortPage' });

/** The projects that the resident has started, and what they gave to others. */
export class SocialAssistRecordController {
  readonly lists: TabLists<SocialAssistModel>;

  constructor(entry: Entry<'/social/assist/record'>) {
    this.lists = new TabLists(
      [
        { word: '社会项目', list: listOf('issued') },
        { word: '个人救助', list: listOf('donated') },
      ],
      entry.args?.tab === 1 ? 1 : 0,
    );
    projectLists.follow(entry, this.lists.renew);
  }

  handleIssueAction = once(async (project: SocialAssistModel, action: string) => {
    if (action !== '下架关闭') return toast(comingSoon);
    const question = { title: action, message: '确认下架关闭该项目？', confirmText: '确认', danger: true };
    if (!(await askConfirm(question))) return;
    try {
      await offShelfSocialAssist(project.id);
      toast('下架成功');
    } finally {
      // Also after an error, as the project may have changed on the server.
      projectLists.refreshActiveLists();
    }
  }, msgSnackbar);
}
