import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { Failure } from '@/app/core/utils/failure';
import { Loaded } from '@/app/core/utils/loaded';
import { getWesternCheckDetailById } from '@/app/data/providers/health_records';

/** The share of a full score, from a text such as "A级92". */
export const scorePart = (score: string) => Math.min(1, Number(/\d+(\.\d+)?/.exec(score)?.[0] ?? 0) / 100);

/** What a western check-up has found, part by part. */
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
