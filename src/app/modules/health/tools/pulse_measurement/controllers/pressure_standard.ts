import type { HealthArchiveModel } from '@/app/data/models/health/health_archive';
import { DictionaryService } from '@/app/data/services/dictionary_service';

/** Pressure standards by sex, for ages up to and including `until`. */
const standards = [
  { until: 16, man: '170', woman: '130' },
  { until: 70, man: '190', woman: '150' },
  { until: 200, man: '150', woman: '110' },
];

/** Archives hold the sex as a word, or as a code from one of several dictionaries. */
const women = ['女', 'female', 'f', '1', '2'];
const men = ['男', 'male', 'm', '0'];

/** Returns undefined if the age or sex is unknown: no measurement may start with a guessed pressure. */
export function pressureStandard({ sex, currentAge }: Pick<HealthArchiveModel, 'sex' | 'currentAge'>) {
  // "2" means female on some servers and unknown on others, so the label in the server's dictionary decides.
  const word = DictionaryService.to.getLabel('sys_user_sex', sex.trim()).toLowerCase();
  const standard = standards.find(({ until }) => currentAge !== undefined && currentAge <= until);
  if (women.includes(word)) return standard?.woman;
  return men.includes(word) ? standard?.man : undefined;
}
