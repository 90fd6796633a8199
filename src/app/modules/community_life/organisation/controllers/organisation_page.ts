import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { Failure } from '@/app/core/utils/failure';
import { type Int64, isMap } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { getOrganisation } from '@/app/data/providers/charity';
import { idIn } from '@/app/data/providers/mutual_help';
import { Following } from '../../following';

export class OrganisationPage {
  private readonly id: Int64;
  readonly following: Following;
  readonly organisation = new Loaded(async () => {
    if (this.id <= 0) throw new Failure('组织信息异常');
    this.following.ask();
    return getOrganisation(this.id);
  });

  showsAll = false;

  constructor({ args }: Entry) {
    this.id = isMap(args) ? idIn(args, 'id', 'orgId') : idIn({ id: args }, 'id');
    this.following = new Following(this.id, 1);
    makeAutoObservable<this, 'id'>(
      this,
      { id: false, following: false, organisation: false },
      { autoBind: true },
    );
  }

  showAll() {
    this.showsAll = true;
  }
}
