import { countRule, intRule, type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule();

/** One option of a server dictionary: the stored value and the label that residents see. */
export const DictionaryModel = model({
  remark: text('remark'),
  dictCode: intRule()('dictCode'),
  dictSort: countRule()('dictSort'),
  dictLabel: text('dictLabel'),
  dictValue: text('dictValue'),
  dictType: text('dictType'),
  isDefault: text('isDefault'),
  default: (json) => json.default === true,
});
export type DictionaryModel = Model<typeof DictionaryModel>;
