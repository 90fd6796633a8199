import type { Entry } from '@/app/core/navigation/entry';
import { asMap } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { PagedList } from '@/app/core/utils/paged_list';
import { textRule } from '@/app/core/utils/readers';
import { TabLists } from '@/app/core/utils/tab_lists';
import type { HelpProject } from '@/app/data/models/mutual_help';
import { getHelperProfile, getHelperProjects, idIn } from '@/app/data/providers/mutual_help';
import { followHelps } from '../open_lists';

const text = textRule();
const kinds: [word: string, state: number][] = [
  ['已完成', 7],
  ['被驳回', 4],
  ['已取消', 2],
];

/** What somebody who wants to help has done for others so far. */
export class HelperProfilePage {
  readonly name: string;
  readonly avatar: string;
  readonly profile: Loaded<Awaited<ReturnType<typeof getHelperProfile>>>;
  readonly lists: TabLists<HelpProject>;

  constructor(entry: Entry) {
    const { args } = entry;
    const id = idIn(args, 'memberId', 'userId');
    this.name = text('memberName', 'nickName')(asMap(args));
    this.avatar = text('heading', 'headImg')(asMap(args));
    this.profile = new Loaded(() => getHelperProfile(id));
    this.lists = new TabLists(
      kinds.map(([word, state]) => ({
        word,
        list: new PagedList((page, size) => getHelperProjects(id, state, page, size)),
      })),
    );
    followHelps(entry, () => Promise.all([this.profile.refresh(), this.lists.refresh()]));
  }

  onInit() {
    this.profile.open();
  }
}
