import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { Failure } from '@/app/core/utils/failure';
import { Loaded } from '@/app/core/utils/loaded';
import { getWesternCheckDetailById } from '@/app/data/providers/health_records';

/** Converts a score to a fraction of 100: "A级92" becomes 0.92. */
export const scorePart = (score: string) => Math.min(1, Number(/\d+(\.\d+)?/.exec(score)?.[0] ?? 0) / 100);

/** The report of a western check-up, with a tab for each part. */
export class HealthWesternCheckDetailController {
  tab = 0;
  readonly detail = new Loaded(async () => {
    const id = String(this.entry.arg('id') ?? '').trim();
    if (!id) throw new Failure('报告信息异常，无法查看详情');
    return getWesternCheckDetailById(id);
  });

  constructor(private readonly entry: Entry<'/health/western-check/detail'>) {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  selectTab(tab: number) {
    this.tab = tab;
  }
}
