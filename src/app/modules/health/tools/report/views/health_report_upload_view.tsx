import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { dayText, today } from '@/app/core/utils/days';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { askDate } from '@/app/core/widgets/date_sheet';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { PictureField } from '@/app/core/widgets/picture/picture_field';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import cards from '../../cards.module.css';
import { HealthReportUploadController } from '../controllers/health_report_upload_controller';
import css from './health_report_pages.module.css';

export const HealthReportUploadView = observer(function HealthReportUploadView() {
  const { title, organization, pictures, reportDate, chooseDate, submit } = useController(
    HealthReportUploadController,
  );
  const askReportDate = async () => {
    const until = today();
    const from = new Date(until.getFullYear() - 30, 0, 1);
    const date = await askDate({ title: '选择报告日期', chosen: reportDate, from, until });
    if (date) chooseDate(date);
  };
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar title="上传报告" />
      <ScrollView className="grow" inert={submit.isRunning}>
        <div className={cards.stack}>
          <section className={`${cards.card} ${css.form}`}>
            <FormRow
              label="报告标题"
              required
              controller={title}
              hintText="请输入入职体检报告"
              maxLength={50}
            />
            <FormRow
              label="报告时间"
              value={reportDate && dayText(reportDate)}
              hintText="请选择您的报告时间"
              onTap={askReportDate}
            />
            <FormRow label="机构名称" controller={organization} hintText="请输入机构名称" maxLength={50} />
          </section>
          <section className={cards.card}>
            <h2 className={css.count}>上传报告 ({pictures.items.length})</h2>
            <PictureField pictures={pictures} />
            <p className={css.tips}>
              PDF文件不超过30M，最多上传1份。图片支持JPG、PNG格式，每张图片不超过5M，最多上传9张。
            </p>
          </section>
        </div>
      </ScrollView>
      <BottomBtn text={submit.isRunning ? '提交中...' : '确定'} onTap={submit} />
    </div>
  );
});
