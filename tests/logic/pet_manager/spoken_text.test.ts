import { expect, test } from 'vitest';
import { joinSpoken, spokenValue } from '@/app/modules/pet_manager/data/spoken_text';

test.each([
  ['name', '林小满。', '林小满'],
  ['phone', '幺三八 零零洞三', '1380003'],
  ['idCard', '二一叉', '21X'],
  ['age', '三十岁', '30'],
  ['age', '65岁', '65'],
  ['age', '六十几岁', ''],
  ['radius', '两百五十米', '250'],
  ['radius', '三百五', '305'],
  ['radius', '一二零', '120'],
  ['radius', '150.5米', '150.5'],
  ['radius', '一百点五米', ''],
  ['birthday', '一九九八年十月三十日', '1998-10-30'],
  ['birthday', '2025年13月1日', '2025年13月1日'],
])('as %s, "%s" is "%s"', (field, spoken, value) => {
  expect(spokenValue(field, spoken)).toBe(value);
});

test.each([
  ['你好', '你好世界', '你好世界'],
  ['你好', '世界', '你好世界'],
  ['你好', '你', '你好'],
  ['你好', '你好你好', '你好'],
  ['你好', '你好你好世界', '你好世界'],
])('after "%s", "%s" makes "%s"', (said, heard, all) => {
  expect(joinSpoken(said, heard)).toBe(all);
});
