import { observer } from 'mobx-react-lite';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { dayText, monthDayText, today } from '@/app/core/utils/days';
import { readDate } from '@/app/core/utils/readers';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { askDateRange } from '@/app/core/widgets/date_sheet';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { askOption } from '@/app/core/widgets/option_sheet';
import { PictureField } from '@/app/core/widgets/picture/picture_field';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { FootBar } from '@/app/core/widgets/sum_bar';
import { HealthMedicationController } from '../controllers/health_medication_controller';
import { choiceLabel, type MedicationChoice, medicationChoices } from '../controllers/medication_form';
import css from './medication_form_page.module.css';
import { askDose, askStockAlert } from './medication_sheets';

export const MedicationFormPage = observer(function MedicationFormPage() {
  const { form, saveMedication, cancel } = useController(HealthMedicationController);
  const scroller = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another medicine's form begins at its top
  useLayoutEffect(() => void scroller.current?.scrollTo(0, 0), [form]);
  return (
    <>
      <ScrollView ref={scroller} className="grow">
        <div className={css.form}>
          <Section title="基本信息">
            <FormRow label="药物名称" required controller={form.drugName} maxLength={50} />
            <FormRow label="药物规格" controller={form.drugSpec} hintText="如0.5g/片" maxLength={50} />
            <FormRow label="生产厂家" controller={form.manufacturer} maxLength={50} />
            <FormRow label="主治病症" controller={form.indication} hintText="如高血压、糖尿病等" />
          </Section>
          <Section title="服用方案">
            <Dose />
            <Choice label="服用频次" of="freqCode" required />
            <Choice label="服用时间" of="takeTimeCodes" />
            <Choice label="服用方式" of="takeMethod" />
            <Period />
            <FormRow label="医嘱备注" controller={form.doctorRemark} lines={3} />
          </Section>
          <Section title="库存管理">
            <FormRow
              label="当前剩余药量"
              controller={form.stock}
              hintText="如：30片"
              keyboardType="decimal"
              maxLength={8}
            />
            <StockAlert />
          </Section>
          <Section title="处方上传">
            <div className={css.pictures}>
              <PictureField pictures={form.prescription} />
              <p>图片支持JPG、PNG格式，大小不超过5M</p>
            </div>
          </Section>
        </div>
      </ScrollView>
      <FootBar>
        <PrimaryBtn text="取消" size="big" look="quiet" onTap={cancel} />
        <PrimaryBtn text="保存" size="big" onTap={saveMedication} />
      </FootBar>
    </>
  );
});

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section>
    <h2>{title}</h2>
    <div className="panel">{children}</div>
  </section>
);

interface ChoiceProps {
  label: string;
  of: MedicationChoice;
  required?: boolean;
}

const Choice = observer(function Choice({ label, of, required }: ChoiceProps) {
  const { form } = useController(HealthMedicationController);
  const chosen = form.choices[of];
  const choose = async () => {
    const value = await askOption({ title: label, options: medicationChoices[of], chosen });
    if (value !== undefined) form.choose(of, value);
  };
  return <FormRow label={label} required={required} value={choiceLabel(of, chosen)} onTap={choose} />;
});

const Dose = observer(function Dose() {
  const { form } = useController(HealthMedicationController);
  const { dose, choices } = form;
  const choose = async () => {
    const answer = await askDose({ dose, unit: choices.doseUnit });
    if (answer) form.updateDose(answer.dose, answer.unit);
  };
  const value = dose && `${dose}${choiceLabel('doseUnit', choices.doseUnit)}`;
  return <FormRow label="单次剂量" required value={value} onTap={choose} />;
});

const askIfLast = (day: Date) =>
  askOption({
    title: `只选了${monthDayText(day)}`,
    options: [
      { value: true, label: '服到这天为止' },
      { value: false, label: '从这天起一直服用' },
    ],
  });

const Period = observer(function Period() {
  const { form } = useController(HealthMedicationController);
  const { startDate, endDate } = form;
  const choose = async () => {
    const [start, end] = [readDate(startDate), readDate(endDate)];
    const year = today().getFullYear();
    const range = await askDateRange({
      title: '选择时间范围',
      chosen: start && end && { start, end },
      from: new Date(year - 5, 0, 1),
      until: new Date(year + 5, 11, 31),
    });
    if (!range) return;
    const [first, last] = [dayText(range.start), dayText(range.end)];
    if (first !== last) return form.updateDateRange(first, last);
    // A single day is the first one of a new medicine, but may be the last one of a medicine that is taken already.
    const isLast = (form.plan || startDate) && startDate <= last ? await askIfLast(range.start) : false;
    if (isLast) form.updateDateRange(startDate, last);
    // Without a last day, it is taken until further notice.
    if (isLast === false) form.updateDateRange(first, '');
  };
  const value = endDate ? `${startDate} 至 ${endDate}` : startDate && `${startDate} 起`;
  return <FormRow label="起止日期" value={value} onTap={choose} />;
});

const StockAlert = observer(function StockAlert() {
  const { form } = useController(HealthMedicationController);
  const { alertEnabled, threshold, choices } = form;
  const unit = choiceLabel('doseUnit', choices.doseUnit) || '片';
  const choose = async () => {
    const answer = await askStockAlert({ enabled: alertEnabled, threshold, unit });
    if (answer) form.updateLowStockAlert(answer.enabled, answer.threshold);
  };
  return (
    <FormRow label="低库存预警" value={alertEnabled ? `${threshold}${unit}` : '未开启'} onTap={choose} />
  );
});
