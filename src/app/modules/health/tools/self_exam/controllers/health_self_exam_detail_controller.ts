import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { type Int64, JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { HealthSelfExamDetailModel } from '@/app/data/models/health/health_self_exam_detail';
import type { HealthSelfExamRecordModel, SelfExam } from '@/app/data/models/health/health_self_exam_record';
import { getSelfExamRecordDetail } from '@/app/data/providers/health_devices';
import { examOf } from '../exams';

export interface ExamDetailArguments {
  type?: string;
  id?: Int64 | string;
  /** The entry in the list, which may hold the whole report. */
  record?: HealthSelfExamRecordModel;
}

/** One report, fetched by its id. List entries without an id hold the report themselves. */
export class HealthSelfExamDetailController {
  readonly exam: SelfExam;
  readonly report = new Loaded(() => this.load());
  tab = 0;
  readonly #args: ExamDetailArguments;

  constructor(entry: Entry<'/health/self-exam/detail'>) {
    this.#args = entry.args ?? {};
    this.exam = examOf(this.#args.type);
    makeAutoObservable(this, {}, { autoBind: true });
  }

  private async load(): Promise<HealthSelfExamDetailModel> {
    const { id, record } = this.#args;
    const known = HealthSelfExamDetailModel.fromJson(record?.raw);
    const wanted = JsonValue.intValue(id, record?.id);
    if (wanted <= 0) return known;
    return getSelfExamRecordDetail(wanted).catch((error) => {
      if (known.hasContent) return known;
      throw error;
    });
  }

  choose(tab: number) {
    this.tab = tab;
  }
}
