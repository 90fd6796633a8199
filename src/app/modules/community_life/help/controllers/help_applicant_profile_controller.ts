import type { Entry } from '@/app/core/navigation/entry';
import { Failure } from '@/app/core/utils/failure';
import { asMap } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { PagedList } from '@/app/core/utils/paged_list';
import { textRule } from '@/app/core/utils/readers';
import { TabLists } from '@/app/core/utils/tab_lists';
import { applicationStates, type HelpProjectModel } from '@/app/data/models/around_help';
import { getHelpApplicantProfile, getHelpApplicantProjects, idIn } from '@/app/data/providers/around_help';
import { AroundHelpRefreshService } from '../around_help_refresh_service';

const text = textRule();
const kinds: [word: string, state: number][] = [
  ['已完成', applicationStates.settled],
  ['被驳回', applicationStates.refused],
  ['已取消', applicationStates.cancelled],
];

/** An applicant's profile, with the requests that they have applied for so far. */
export class HelpApplicantProfileController {
  readonly name: string;
  readonly avatar: string;
  readonly profile: Loaded<Awaited<ReturnType<typeof getHelpApplicantProfile>>>;
  readonly projects: TabLists<HelpProjectModel>;

  constructor(entry: Entry) {
    const { args } = entry;
    const id = idIn(args, 'memberId', 'userId');
    this.name = text('memberName', 'nickName')(asMap(args));
    this.avatar = text('heading', 'headImg')(asMap(args));
    this.profile = new Loaded(() => getHelpApplicantProfile(id));
    this.projects = new TabLists(
      kinds.map(([word, state]) => ({
        word,
        list: new PagedList(
          async (page, size) => {
            if (id <= 0) throw new Failure('申请人信息不存在');
            // Pulling down a list also renews the counts above it.
            if (page === 1) this.profile.refresh();
            return getHelpApplicantProjects(id, state, page, size);
          },
          { end: 'total' },
        ),
      })),
    );
    AroundHelpRefreshService.follow(entry, this.projects.renew);
  }
}
