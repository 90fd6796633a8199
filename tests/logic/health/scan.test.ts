import { afterEach, expect, test, vi } from 'vitest';
import { services } from '@/app/core/services';
import { shareLink } from '@/app/core/widgets/share/share_link';
import { TokenService } from '@/app/data/services/token_service';
import { readScanned } from '@/app/modules/health/tools/scan/controllers/scan_grammar';
import { signedInLink } from '@/app/modules/health/tools/scan/controllers/signed_in_link';
import { settings } from '@/settings';

afterEach(() => {
  services.clear();
  vi.restoreAllMocks();
});

const unified = { scanType: 'unified', fileId: 5 } as const;
const device = { ...unified, scanType: 'device' } as const;
const family = { ...unified, scanType: 'family' } as const;

test.each([
  [unified, ' PHOTO_12 ', '/health/photo-verify', { photoCode: 'PHOTO_12' }],
  [device, 'https://a.cn/?d=qztkm_7', '/door-access', { rawValue: 'https://a.cn/?d=qztkm_7' }],
  [unified, 'HTTPS://A.cn/x', '/common/web', { url: 'https://a.cn/x' }],
  [device, 'file_1948400000000000001', '/health/archive', { fileId: 1948400000000000001n, readOnly: true }],
  [unified, 'user_12_1700000000000', '/health/archive', { fileId: 12, readOnly: true }],
  [unified, 'cabin_ AB12', '/health/scan/cabin', { cabinCode: 'AB12', fileId: 5 }],
  [unified, 'mine_7', '/health/scan/friend', { fileId: 7 }],
  [family, 'user_7', '/health/scan/join', { fileId: 7 }],
  [device, 'user_7', '/health/scan/join', { fileId: 7 }],
  [unified, shareLink('/house/detail', 42), '/house/detail', 42],
])('in the mode %o, scanning %s opens %s', (mode, text, page, args) => {
  expect(readScanned(text, mode)).toMatchObject({ page, args });
});

test.each([
  [unified, 'Cabin_AB12', 'neighbour'],
  [unified, 'file_99999999999999999999', 'neighbour'],
  [device, 'user_5_0', 'device'],
  [device, 'cabin_', 'device'],
  [device, 'a.cn', 'device'],
  [unified, 'velmora:///settings/center/42', 'neighbour'],
  [family, '周阿姨', 'nothing'],
  [unified, '  ', 'nothing'],
])('in the mode %o, %s opens no page and is taken for: %s', (mode, text, use) => {
  expect(readScanned(text, mode)).toMatchObject({ use });
});

test("only the product's own https pages get the resident's token", () => {
  services.put(TokenService, new TokenService());
  TokenService.to.token = 't 1';
  vi.spyOn(settings, 'merchantWeb', 'get').mockReturnValue('https://shop.cn/');
  vi.spyOn(settings, 'productionServer', 'get').mockReturnValue('https://own.cn/prod-api/');
  for (const [link, opened] of [
    ['https://shop.cn/a?token=old&b=1#c', 'https://shop.cn/a?token=t+1&b=1#c'],
    ['https://own.cn/prod-api/x', 'https://own.cn/prod-api/x?token=t+1'],
    ['https://own.cn/prod-apis', 'https://own.cn/prod-apis'],
    ['http://shop.cn/a', 'http://shop.cn/a'],
    ['https://shop.cn.evil.cn/', 'https://shop.cn.evil.cn/'],
    ['https://shop.cn@evil.cn/', 'https://shop.cn@evil.cn/'],
  ] as const)
    expect(signedInLink(link)).toBe(opened);
});
