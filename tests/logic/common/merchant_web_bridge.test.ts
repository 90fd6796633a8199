import { expect, test, vi } from 'vitest';
import { MerchantWebBridge } from '@/app/modules/common/web/merchant_web_bridge';
import { openOutside } from '@/platform/app_info';
import { permissions } from '@/platform/permissions';

vi.mock('@/platform/app_info', () => ({ openOutside: vi.fn(async () => true) }));

/** Sends the messages to the bridge. Returns its answers in order, with 'closed' where the page closes. */
async function ask(...messages: (string | object)[]) {
  const heard: unknown[] = [];
  const bridge = new MerchantWebBridge({
    run: async (script) => heard.push(JSON.parse(/\((\{"requestId".*\})\)$/.exec(script)?.[1] ?? 'null')),
    closePage: () => heard.push('closed'),
    isOpen: () => true,
  });
  for (const message of messages)
    await bridge.handle(typeof message === 'string' ? message : JSON.stringify(message));
  return heard;
}

test('closePage is answered before the page closes, also when sent as a plain string', async () => {
  const answer = { requestId: '', method: 'closePage', success: true, granted: false };
  expect(await ask('closePage')).toEqual([answer, 'closed']);
});

test.each(['ClosePage', 'constructor', ''])('a method called "%s" is refused', async (method) => {
  const message = `Unsupported native method: ${method}`;
  const refusal = { requestId: 'qzt_1', method, success: false, granted: false, message };
  expect(await ask({ method, requestId: 'qzt_1' })).toEqual([refusal]);
});

test.each([
  [{ latitude: '37.5', longitude: 122.1 }, 'marker?position=122.1,37.5&name=%E7%9B%AE%E7%9A%84%E5%9C%B0'],
  [{ latitude: 'abc', address: '滨河路18号' }, 'search?keyword=%E6%BB%A8%E6%B2%B3%E8%B7%AF18%E5%8F%B7'],
  [{ name: '' }, '缺少地图坐标或地址'],
])('openLocation opens the map or says what is missing: %o', async (params, outcome) => {
  vi.mocked(openOutside).mockClear();
  const [answer] = (await ask({ method: 'openLocation', params })) as { message?: string }[];
  expect(answer?.message ?? vi.mocked(openOutside).mock.lastCall?.[0].replace(/^.*\//, '')).toBe(outcome);
});

test.each([
  ['denied', 'permanentlyDenied'],
  ['prompt', 'denied'],
] as const)(
  'after a refused request, the permission state "%s" is reported as %s',
  async (answer, status) => {
    vi.spyOn(permissions, 'request').mockResolvedValue('denied');
    vi.spyOn(permissions, 'check').mockResolvedValue(answer);
    const [said] = await ask('requestCameraPermission');
    expect(said).toMatchObject({ granted: false, status, permanentlyDenied: answer === 'denied' });
  },
);

test('web pages cannot save files of the phone to the album', async () => {
  const asked = ['/data/data/app/token', 'file:///etc/hosts', 'content://x'];
  const answers = await ask(
    ...asked.map((filePath) => ({ method: 'saveImageToPhotosAlbum', params: { filePath } })),
  );
  for (const answer of answers)
    expect(answer).toMatchObject({ success: false, errMsg: 'saveImageToPhotosAlbum:fail invalid image' });
});
