import { beforeEach, expect, test, vi } from 'vitest';
import { AppConfig } from '@/app/core/app_config';
import { doorDeviceOf, isDoorQrCode, openDoor } from '@/app/data/providers/door_access';
import { setHttpTransport, TransportFailure } from '@/platform/http_transport';
import { time } from '../time.ts';

test.each([
  ['qztkm_:12345', '12345'],
  ['qztkm_=12345', '12345'],
  ['ab qztkm_12345abc', '12345'],
  ['qztkm_abc', undefined],
  [`qztkm_${'7'.repeat(130)}`, '7'.repeat(128)],
])('finds the device number in %s', (code, device) =>
  expect([isDoorQrCode(code), doorDeviceOf(code)]).toEqual([true, device]),
);

beforeEach(() => {
  vi.spyOn(AppConfig, 'server', 'get').mockReturnValue('http://localhost/prod-api/');
});

const no = '设备开门失败，请稍后重试';
const odd = '设备响应异常，请稍后重试';
test.each([
  [200, '{"code":200,"msg":"操作成功"}', true],
  [200, '{"code":200,"data":{"data":{"result":"SUCCESS","resultCode":"0"},"success":false}}', true],
  [200, '{"code":200,"data":{"data":{"result":"success","resultCode":1}}}', no],
  [200, '{"code":200,"data":{"data":{"result":"fail"}}}', no],
  [200, '{"code":200,"msg":"操作成功","data":{"success":false}}', no],
  [200, '{"code":200,"data":{"result":"Error"}}', no],
  [200, '{"code":200,"msg":"开门失败，设备离线"}', '开门失败，设备离线'],
  [200, '{"code":401,"msg":""}', no],
  [200, '<html>', odd],
  [200, '[]', odd],
  [404, '{"code":200}', odd],
  [502, '', '网络异常，请稍后重试'],
])('the door answers %i %s', async (status, text, outcome) => {
  setHttpTransport(async () => ({ status, text }));
  const reply = await openDoor('1');
  expect(reply.isOpen || reply.message).toBe(outcome);
});

test('a door that does not answer is given up after 15 seconds, and asked once', async () => {
  time.stop();
  const send = vi.fn(() => new Promise<never>(() => {}));
  setHttpTransport(send);
  const reply = openDoor('1');
  await time.advance(15_000);
  expect(await reply).toEqual({ isOpen: false, message: '开门请求超时，请稍后重试' });
  expect(send).toHaveBeenCalledOnce();
  setHttpTransport(() => Promise.reject(new TransportFailure('connection', '')));
  expect(await openDoor('1')).toEqual({ isOpen: false, message: '网络异常，请稍后重试' });
});
