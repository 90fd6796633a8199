import { expect, test, vi } from 'vitest';
import { dial } from '@/app/core/utils/outside_apps';
import * as appInfo from '@/platform/app_info';

test.each([
  ['0571-88001122转801', '057188001122,801'],
  ['0571-88001122-801', '057188001122,801'],
  ['13800138000（张先生） / 13900139000', '13800138000'],
  ['0571 88001122 13800138000', '057188001122'],
  ['电话/微信：138 0013 8000', '13800138000'],
  ['7天×24小时热线：0631-5231237', '06315231237'],
  ['13800138007 24h', '13800138007'],
  ['０６３１－５２３１２３７', '06315231237'],
])('for "%s", the keypad opens with %s', async (text, number) => {
  const open = vi.spyOn(appInfo, 'openOutside').mockResolvedValue(true);
  await dial(text);
  expect(open).toHaveBeenCalledWith(`tel:${number}`);
});
