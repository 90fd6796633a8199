import { makeAutoObservable } from 'mobx';
import { AddOnce } from '@/app/core/utils/add_once';
import { encodeJson, type Int64, type Json } from '@/app/core/utils/json_value';
import { withChanges } from '@/app/core/utils/with_changes';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { PictureList } from '@/app/core/widgets/picture/picture_list';
import { HealthMedicationModel } from '@/app/data/models/health/health_medication';
import type { MedicationBody } from '@/app/data/providers/health_medication';
import { DictionaryService } from '@/app/data/services/dictionary_service';

/** Fields with a fixed set of answers, and the server's dictionary that lists them. */
export const medicationChoices = {
  doseUnit: 'qz_med_dose_unit',
  freqCode: 'qz_med_freq',
  takeTimeCodes: 'qz_med_take_time',
  takeMethod: 'qz_med_take_method',
};
export type MedicationChoice = keyof typeof medicationChoices;

export const choiceLabel = (choice: MedicationChoice, value: string) =>
  DictionaryService.to.getLabel(medicationChoices[choice], value.trim());

/** The number that a text begins with, as in "30片". */
export function readAmount(text: string): number | undefined {
  const [digits] = /^\d+(\.\d+)?/.exec(text.trim()) ?? [];
  return digits === undefined ? undefined : Number(digits);
}

/** Fields that are edited together, so that changes by two people are never mixed within them. */
const linkedFields = [
  ['doseAmount', 'doseUnit', 'stockUnit'],
  ['startDate', 'endDate'],
  ['lowStockAlertEnabled', 'lowStockThreshold'],
];

/** The form for a new medicine, or for changing a known one. */
export class MedicationForm {
  readonly drugName: TextController;
  readonly drugSpec: TextController;
  readonly manufacturer: TextController;
  readonly indication: TextController;
  readonly doctorRemark: TextController;
  readonly stock: TextController;
  /** Also "1/2" or "半": not every dose is a number. */
  dose: string;
  choices: Record<MedicationChoice, string>;
  startDate: string;
  endDate: string;
  alertEnabled: boolean;
  threshold: number;
  readonly prescription = new PictureList(1);
  readonly adding = new AddOnce();
  /** The value of `written` before the resident changed anything. */
  private readonly before: string;

  /** `plan` is the medicine to change. `draft` is a new one that wasn't finished on an earlier visit. */
  constructor(
    readonly plan?: HealthMedicationModel,
    draft?: Json,
  ) {
    const known = plan ?? HealthMedicationModel.fromJson(draft ?? { lowStockAlertEnabled: true });
    const { freqCode, takeTimeCodes, takeMethod } = known;
    // A new medicine starts without a unit. `known` can't be used here: it falls back to "片".
    const doseUnit = plan?.doseUnit ?? String(draft?.doseUnit ?? '');
    this.drugName = new TextController(known.drugName);
    this.drugSpec = new TextController(known.drugSpec);
    this.manufacturer = new TextController(known.manufacturer);
    this.indication = new TextController(known.indication);
    this.doctorRemark = new TextController(known.doctorRemark);
    this.stock = new TextController(known.stockQty === 0 ? '' : String(known.stockQty));
    this.dose = known.doseAmount;
    this.choices = { doseUnit, freqCode, takeTimeCodes, takeMethod };
    this.startDate = known.startDate;
    this.endDate = known.endDate;
    this.alertEnabled = known.lowStockAlertEnabled;
    this.threshold = known.lowStockThreshold;
    this.prescription.fill(known.prescriptionImages.map((url) => ({ url, name: '' })));
    makeAutoObservable(this, { plan: false }, { autoBind: true });
    this.before = draft ? new MedicationForm().before : this.written;
    this.adding.resume(draft?.earlier);
  }

  /** A new medicine's changes, to be kept on the phone until it is saved. */
  get draft(): Json | undefined {
    if (this.plan || !this.isChanged) return undefined;
    return { ...this.toBody([this.prescription.addresses], 0), earlier: this.adding.earlier };
  }

  private get written() {
    return encodeJson([this.toBody([], 0), this.stock.text, this.prescription.items.map(({ id }) => id)]);
  }

  get isChanged() {
    return this.written !== this.before;
  }

  choose(choice: MedicationChoice, value: string) {
    this.choices[choice] = value;
  }

  updateDose(dose: string, unit: string) {
    // Many write "1片" although the unit has a row of its own.
    const label = choiceLabel('doseUnit', unit);
    this.dose = label && dose.endsWith(label) ? dose.slice(0, -label.length).trim() : dose;
    this.choices.doseUnit = unit;
  }

  updateDateRange(startDate: string, endDate: string) {
    this.startDate = startDate;
    this.endDate = endDate;
  }

  updateLowStockAlert(enabled: boolean, threshold: number) {
    this.alertEnabled = enabled;
    this.threshold = threshold;
  }

  /** The message for the first invalid field. */
  get problem(): string | undefined {
    if (!this.drugName.text.trim()) return '请输入药物名称';
    if (!this.dose.trim()) return '请输入单次剂量';
    if (!this.choices.doseUnit.trim()) return '请选择剂量单位';
    if (!this.choices.freqCode.trim()) return '请选择服用频次';
    // Without a first day, a medicine for once a week would be due every day.
    const { frequencyDays } = HealthMedicationModel.fromJson(this.choices);
    if (frequencyDays > 1 && !this.startDate) return '请选择起止日期，从服药的那天算起';
    if (this.stock.text.trim() && readAmount(this.stock.text) === undefined) return '剩余药量请填写数字';
    return undefined;
  }

  toBody(pictures: readonly string[], relationId: Int64): MedicationBody {
    const { plan, dose, choices } = this;
    const amount = dose.trim();
    return {
      id: plan && plan.id > 0 ? plan.id : undefined,
      relativeId: relationId > 0 ? String(relationId) : undefined,
      drugName: this.drugName.text.trim(),
      drugSpec: this.drugSpec.text.trim(),
      manufacturer: this.manufacturer.text.trim(),
      indication: this.indication.text.trim(),
      doseAmount: amount === '' || Number.isNaN(Number(amount)) ? amount : Number(amount),
      ...choices,
      startDate: this.startDate,
      endDate: this.endDate,
      doctorRemark: this.doctorRemark.text.trim(),
      stockQty: readAmount(this.stock.text) ?? 0,
      stockUnit: choices.doseUnit,
      lowStockAlertEnabled: this.alertEnabled ? 'Y' : 'N',
      lowStockThreshold: this.threshold,
      remindEnabled: 'N',
      prescriptionUrl: pictures.join(','),
    };
  }

  /** Applies the changes made here to `latest`: relatives may edit the plan too, and taken doses change its stock. */
  changesOver(latest: HealthMedicationModel, body: MedicationBody): MedicationBody {
    const bodyOf = (plan: HealthMedicationModel) =>
      new MedicationForm(plan).toBody(plan.prescriptionImages, 0);
    return withChanges(bodyOf(latest), bodyOf(this.plan ?? latest), body, linkedFields);
  }
}
