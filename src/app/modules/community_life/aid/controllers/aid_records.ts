import type { Entry } from '@/app/core/navigation/entry';
import { once } from '@/app/core/utils/once';
import { PagedList } from '@/app/core/utils/paged_list';
import { TabLists } from '@/app/core/utils/tab_lists';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { toast } from '@/app/core/widgets/toast';
import type { AidProject } from '@/app/data/models/charity';
import { getMyAidProjects, getMyGifts, takeAidProjectDown } from '@/app/data/providers/charity';
import { comingSoon } from '../../coming_soon';

/** The projects that the resident has started, and what they gave to others. */
export class AidRecords {
  readonly lists: TabLists<AidProject>;

  constructor({ args }: Entry<'/social/assist/record'>) {
    this.lists = new TabLists(
      [
        { word: '社会项目', list: new PagedList(getMyAidProjects, { end: 'shortPage' }) },
        { word: '个人救助', list: new PagedList(getMyGifts, { end: 'shortPage' }) },
      ],
      args?.tab === 1 ? 1 : 0,
    );
  }

  act = once(async (project: AidProject, action: string) => {
    if (action !== '下架关闭') return toast(comingSoon);
    const question = { title: action, message: '确认下架关闭该项目？', confirmText: '确认', danger: true };
    if (!(await askConfirm(question))) return;
    await takeAidProjectDown(project.id);
    toast('下架成功');
    await this.lists.refresh();
  }, msgSnackbar);
}
