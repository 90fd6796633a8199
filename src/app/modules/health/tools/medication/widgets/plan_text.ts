import type { HealthMedicationModel } from '@/app/data/models/health/health_medication';
import { choiceLabel } from '../controllers/medication_form';

/** "每次1片，每日一次，饭后，口服" */
export function planText(plan: HealthMedicationModel): string {
  const dose = plan.doseAmount.trim();
  const parts = [
    dose && `每次${dose}${choiceLabel('doseUnit', plan.doseUnit)}`,
    choiceLabel('freqCode', plan.freqCode),
    choiceLabel('takeTimeCodes', plan.takeTimeCodes),
    choiceLabel('takeMethod', plan.takeMethod),
  ];
  return parts.filter(Boolean).join('，') || plan.displayPlan;
}

/** With the strength if another medicine has the same name: "华法林钠片 2.5mg". */
export const nameAmong = (
  plans: readonly HealthMedicationModel[],
  { id, drugName, drugSpec }: HealthMedicationModel,
) =>
  plans.some((one) => one.id !== id && one.drugName === drugName)
    ? `${drugName} ${drugSpec}`.trim()
    : drugName;
