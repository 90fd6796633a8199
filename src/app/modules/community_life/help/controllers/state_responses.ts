import { makeAutoObservable } from 'mobx';
import type { Int64 } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { applicationStates } from '@/app/data/models/around_help';
import { getAroundHelpStateResponses } from '@/app/data/providers/around_help';

export const stateFilters: [word: string, state: number][] = [
  ['全部', 0],
  ['申请中', applicationStates.waiting],
  ['待签到', applicationStates.accepted],
  ['已签到', applicationStates.signedIn],
];

/** The applications for a request, filtered by their state. */
export class StateResponses {
  currentState = 0;
  readonly responses = new Loaded(() =>
    getAroundHelpStateResponses(this.id, stateFilters[this.currentState]?.[1] ?? 0),
  );

  constructor(private readonly id: Int64) {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  changeState(filter: number) {
    this.currentState = filter;
    this.responses.reload();
  }
}
