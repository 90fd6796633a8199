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
