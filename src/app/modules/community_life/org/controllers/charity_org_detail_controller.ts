import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { Failure } from '@/app/core/utils/failure';
import { type Int64, isMap } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { idIn } from '@/app/data/providers/around_help';
import { getCommunityOrgDetail } from '@/app/data/providers/community_life';
import { Following } from '../../following';
import { activityLists } from '../../open_lists';

export class CharityOrgDetailController {
  private readonly id: Int64;
  readonly following: Following;
  readonly org = new Loaded(async () => {
    if (this.id <= 0) throw new Failure('组织信息异常');
    this.following.load();
    return getCommunityOrgDetail(this.id);
  });

  showsAll = false;

  constructor(entry: Entry) {
    const { args } = entry;
    this.id = isMap(args) ? idIn(args, 'id', 'orgId') : idIn({ id: args }, 'id');
    this.following = new Following(this.id, 'organisation');
    makeAutoObservable(this, {}, { autoBind: true });
    activityLists.follow(entry, this.org.refresh);
  }

  openMoreActivities() {
    this.showsAll = true;
  }
}
