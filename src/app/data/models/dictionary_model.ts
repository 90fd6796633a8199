import { intRule, type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule();
const int = intRule();

/** One option of a server dictionary: the stored value and the label that residents see. */
export const DictionaryModel = model({
  remark: text('remark'),
  dictCode: int('dictCode'),
  dictSort: int('dictSort'),
  dictLabel: text('dictLabel'),
  dictValue: text('dictValue'),
  dictType: text('dictType'),
  isDefault: text('isDefault'),
  default: (json) => json.default === true,
});
export type DictionaryModel = Model<typeof DictionaryModel>;
