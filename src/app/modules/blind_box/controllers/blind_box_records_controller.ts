import { makeAutoObservable } from 'mobx';
import { Failure } from '@/app/core/utils/failure';
import { Loaded } from '@/app/core/utils/loaded';
import { TextController } from '@/app/core/widgets/element/text_controller';
import type { BlindBoxWin } from '@/app/data/models/blind_box_models';
import { getWins } from '@/app/data/providers/blind_box';
import { TokenService } from '@/app/data/services/token_service';

export type BlindBoxWinSort = 'original' | 'newest' | 'oldest' | 'reward';

/** Compares as numbers when both are numbers, so that "10" comes after "9". */
function compareIssue(a: string, b: string) {
  const isNumber = (text: string) => /^\s*[+-]?\d+\s*$/.test(text);
  if (isNumber(a) && isNumber(b)) return Number(a) - Number(b);
  if (a === b) return 0;
  return a < b ? -1 : 1;
}
const reward = ({ bonus }: BlindBoxWin) => Number(bonus) || 0;

const orders: Record<BlindBoxWinSort, (a: BlindBoxWin, b: BlindBoxWin) => number> = {
  original: () => 0,
  newest: (a, b) => compareIssue(b.issue, a.issue),
  oldest: (a, b) => compareIssue(a.issue, b.issue),
  reward: (a, b) => reward(b) - reward(a),
};

export class BlindBoxRecordsController {
  readonly records = new Loaded(async () => {
    const { userId } = TokenService;
    if (userId <= 0) throw new Failure('请先登录后查看中奖记录');
    return getWins(userId).catch(() => {
      throw new Failure('中奖记录加载失败，请重试');
    });
  });
  readonly query = new TextController();
  sort: BlindBoxWinSort = 'original';
  private status = '';

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get statuses(): string[] {
    const all = this.records.value?.map(({ status }) => status) ?? [];
    return [...new Set(all)].filter(Boolean);
  }

  /** Empty for all records. A chosen status that no record has any more is ignored, as it would hide everything. */
  get statusFilter() {
    return this.statuses.includes(this.status) ? this.status : '';
  }

  set statusFilter(status: string) {
    this.status = status;
  }

  get visibleRecords(): BlindBoxWin[] {
    const wanted = this.query.text.trim().toLowerCase();
    const fits = ({ status, issue, issueList }: BlindBoxWin) =>
      (!this.statusFilter || status === this.statusFilter) &&
      [issue, ...issueList].some((text) => text.toLowerCase().includes(wanted));
    return (this.records.value ?? []).filter(fits).sort(orders[this.sort]);
  }
}
