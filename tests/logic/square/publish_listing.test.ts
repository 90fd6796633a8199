import { expect, test } from 'vitest';
import { services } from '@/app/core/services';
import { isListed } from '@/app/data/providers/my_listings';
import { TokenService } from '@/app/data/services/token_service';
import { isNumber, listingForms, termProblem } from '@/app/modules/square/release/listing_forms';
import { setHttpTransport } from '@/platform/http_transport';

test('a job that waits for its review counts as published, so that it is not published twice', async () => {
  services.put(TokenService, new TokenService());
  const job = { images: 'https://files/a.jpg', description: '周末上门修水管' };
  setHttpTransport(async ({ url }) => {
    const rows = url.includes('auditStatus=2') ? [job] : [];
    return { status: 200, text: JSON.stringify({ code: 200, rows, total: rows.length }) };
  });
  expect(await isListed('job', job)).toBe(true);
  expect(await isListed('job', { ...job, description: '周末上门通下水' })).toBe(false);
});

const numbers = Object.values(listingForms)
  .flatMap(({ about }) => about)
  .flatMap((question) => ('numbers' in question ? question.numbers : []));

test.each([
  ['area', ['89.5'], ['0', '1e3']],
  ['halls', ['', '0', '2'], ['1.5']],
  ['rooms', ['3'], ['', '0']],
  ['floor', ['18', '-1'], ['0', '2.5']],
])('accepts only valid numbers for %s', (key, right, wrong) => {
  const field = numbers.find((one) => one.key === key);
  if (!field) throw new Error(`no form asks for ${key}`);
  expect([...right, ...wrong].filter((text) => isNumber(text, field))).toEqual(right);
});

test.each([
  ['price', '88.5', undefined],
  ['price', '', '请输入销售价'],
  ['price', '88.555', '请输入正确的销售价'],
  ['price', '1e3', '请输入正确的销售价'],
  ['price', '-5', '销售价必须大于0'],
  ['priceUnitCount', '0', '时长必须大于0'],
  ['tel', '13800138000', undefined],
  ['tel', '12800138000', '请输入正确的手机号'],
  ['owner', '', undefined],
])('the problem of the %s "%s" is: %s', (key, text, problem) => {
  const terms = Object.values(listingForms).flatMap((form) => form.terms({}));
  const field = terms.flatMap(({ fields }) => fields).find((one) => one.key === key);
  expect(field && termProblem(field, text)).toBe(problem);
});
