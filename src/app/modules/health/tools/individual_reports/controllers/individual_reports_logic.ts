import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { BaZiUtil } from '@/app/core/utils/ba_zi_util';
import { asMap, type Json } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { getYunqiChart, getYunqiConstitution, getYunqiRegulation } from '@/app/data/providers/health_records';
import { TokenService } from '@/app/data/services/token_service';
import { HealthHomeController } from '@/app/modules/health/home/controllers/health_home_controller';

const cleanText = (value: unknown) => {
  const text = String(value ?? '').trim();
  return text.toLowerCase() === 'null' ? '' : text;
};

/** The non-empty texts of a list, or of a single value. */
export const textsOf = (value: unknown): string[] => [value].flat().map(cleanText).filter(Boolean);

/** The 五运六气 reports, which are derived from a person's birth: their constitution, their chart and advice. */
export class IndividualReportsLogic {
  readonly title: string;
  tab: number;
  readonly constitution = this.report(getYunqiConstitution);
  readonly chart = this.report(getYunqiChart);
  readonly regulation = this.report(getYunqiRegulation);

  constructor(private readonly entry: Entry<'/health/reports'>) {
    this.title = cleanText(entry.args?.title) || '五运六气';
    this.tab = this.title.includes('体质') ? 0 : this.title.includes('调理') ? 2 : 1;
    makeAutoObservable<this, 'report'>(this, { report: false }, { autoBind: true });
  }

  /** Without a birthday there is nothing to ask for, and nothing to show. */
  private report(fetch: (birthday: string, details: string) => Promise<unknown>): Loaded<Json> {
    return new Loaded(async () => {
      const { birthday, birthdayDetails } = this;
      return birthday ? asMap(await fetch(birthday, birthdayDetails)) : {};
    });
  }

  private get birthdayDetails() {
    return cleanText(this.entry.args?.birthdayDetails);
  }

  get birthday(): string {
    const { birthdayDate, birthday } = this.entry.args ?? {};
    const birth = BaZiUtil.parseBirthday(cleanText(birthday));
    return (
      cleanText(birthdayDate) || (birth ? BaZiUtil.formatBirthday(birth).slice(0, 10) : cleanText(birthday))
    );
  }

  /** The person whom the reports are about. */
  private get member(): { name?: string; avatar?: string } {
    const { relationId = 0 } = this.entry.args ?? {};
    const { userInfo } = TokenService.to;
    if (relationId <= 0) return { name: userInfo?.nickName, avatar: userInfo?.avatar };
    const relations = this.entry.maybe(HealthHomeController)?.relations ?? [];
    return relations.find((relation) => relation.relationId === relationId) ?? {};
  }

  get name(): string {
    return this.member.name ?? '';
  }

  get avatar(): string {
    return this.member.avatar ?? '';
  }

  get score(): string {
    return cleanText(this.entry.args?.score) || cleanText(this.chart.value?.score) || '--';
  }

  selectTab(tab: number) {
    this.tab = tab;
  }
}
