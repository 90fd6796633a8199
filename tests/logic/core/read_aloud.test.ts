import { expect, test } from 'vitest';
import { measureWords, priceWords } from '@/app/core/widgets/read_aloud';

test.each([
  ['¥1,280.50/2小时', '1280.5元每2小时'],
  ['¥ 22.00', '22元'],
  ['￥186万', '186万元'],
  ['68元/处', '68元每处'],
  ['价格待确认', '价格待确认'],
])('the price %s is read as %s', (shown, said) => expect(priceWords(shown)).toBe(said));

test.each([
  ['血压 114/72 mmHg', '血压 高压114，低压72 毫米汞柱'],
  ['98 HbO2', '98%'],
  ['98%Hbo2', '98%'],
  ['血糖 -- mmol/L', '血糖 暂无数据'],
])('%s is read as %s', (shown, said) => expect(measureWords(shown)).toBe(said));
