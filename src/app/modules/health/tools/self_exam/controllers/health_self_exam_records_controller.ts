import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { Failure } from '@/app/core/utils/failure';
import { PagedList } from '@/app/core/utils/paged_list';
import type { HealthSelfExamRecordModel, SelfExam } from '@/app/data/models/health/health_self_exam_record';
import { getSelfExamRecordList } from '@/app/data/providers/health_devices';
import { TokenService } from '@/app/data/services/token_service';
import { examOf } from '../exams';

/** The reports of the resident's photos of one kind. */
export class HealthSelfExamRecordsController {
  readonly exam: SelfExam;
  readonly records = new PagedList<HealthSelfExamRecordModel>(
    async (page) => {
      const { userId } = TokenService;
      if (userId <= 0) throw new Failure('未获取到用户信息');
      return getSelfExamRecordList(this.exam, page, userId);
    },
    { end: 'total' },
  );

  constructor(entry: Entry<'/health/self-exam/records'>) {
    this.exam = examOf(entry.args?.type);
  }

  openRecordDetail = (record: HealthSelfExamRecordModel) => {
    nav.push('/health/self-exam/detail', { type: this.exam, id: record.id, record });
  };
}
