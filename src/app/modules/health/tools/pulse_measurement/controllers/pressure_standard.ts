import type { HealthArchiveModel } from '@/app/data/models/health/health_archive';
import { DictionaryService } from '@/app/data/services/dictionary_service';

/** How hard the cuff presses, by age and sex. */
const standards = [
  { until: 16, man: '170', woman: '130' },
  { until: 70, man: '190', woman: '150' },
  { until: 200, man: '150', woman: '110' },
];

/** Archives hold the words or the codes of several dictionaries. */
const women = ['女', 'female', 'f', '1', '2'];
const men = ['男', 'male', 'm', '0'];

/** Undefined where the archive doesn't say how old somebody is, or of which sex: a wrong pressure would hurt. */
export function pressureStandard({ sex, currentAge }: Pick<HealthArchiveModel, 'sex' | 'currentAge'>) {
  // To some servers "2" is a woman, to others it is nobody knows: their own word for it counts.
  const word = DictionaryService.to.getLabel('sys_user_sex', sex.trim()).toLowerCase();
  const standard = standards.find(({ until }) => currentAge !== undefined && currentAge <= until);
  if (women.includes(word)) return standard?.woman;
  return men.includes(word) ? standard?.man : undefined;
}
