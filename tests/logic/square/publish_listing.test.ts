import { expect, test } from 'vitest';
import { services } from '@/app/core/services';
import { isListed } from '@/app/data/providers/listings';
import { TokenService } from '@/app/data/services/token_service';
import { isNumber, listingForms } from '@/app/modules/square/release/listing_forms';
import { setHttpTransport } from '@/platform/http_transport';

test('a job whose review is still to come counts as published: another try would offer it twice', async () => {
  services.put(TokenService, new TokenService());
  const job = { images: 'https://files/a.jpg', description: '周末上门修水管' };
  setHttpTransport(async ({ url }) => {
    const rows = url.includes('auditStatus=2') ? [job] : [];
    return { status: 200, text: JSON.stringify({ code: 200, rows, total: rows.length }) };
  });
  expect(await isListed('job', job)).toBe(true);
  expect(await isListed('job', { ...job, description: '周末上门通下水' })).toBe(false);
});

const fields = Object.values(listingForms)
  .flatMap(({ about, terms }) => [...about, ...terms({})])
  .flatMap((question) => ('numbers' in question ? question.numbers : []));

test.each([
  ['price', ['88.5', '1'], ['', '0', '-5', '88.555', '1e3']],
  ['area', ['89.5'], ['0']],
  ['halls', ['', '0', '2'], ['1.5']],
  ['rooms', ['3'], ['', '0']],
  ['floor', ['18', '-1'], ['0', '2.5']],
])('what %s can be', (key, right, wrong) => {
  const field = fields.find((one) => one.key === key);
  if (!field) throw new Error(`no form asks for ${key}`);
  expect([...right, ...wrong].filter((text) => isNumber(text, field))).toEqual(right);
});
