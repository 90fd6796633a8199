import { expect, test } from 'vitest';
import { services } from '@/app/core/services';
import { isListed } from '@/app/data/providers/listings';
import { TokenService } from '@/app/data/services/token_service';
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
