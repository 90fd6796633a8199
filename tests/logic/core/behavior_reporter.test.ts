import { beforeEach, expect, test } from 'vitest';
import { services } from '@/app/core/services';
import { BehaviorReporter } from '@/app/core/utils/behavior_reporter';
import { decodeJson } from '@/app/core/utils/json_value';
import { loadingUtils } from '@/app/core/utils/loading_utils';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import { TokenService } from '@/app/data/services/token_service';
import { type HttpRequest, setHttpTransport } from '@/platform/http_transport';
import { time } from '../time.ts';

let sent: HttpRequest[];
let reply: string;
let reporter: BehaviorReporter;
const event = { eventLevel1: 'search', categorySmall: '详情页搜索' };

beforeEach(() => {
  time.stop(new Date(2024, 2, 7, 9, 5, 3));
  localStorage.setItem('app_stable_device_id', 'phone-1');
  services.put(TokenService, new TokenService()).userInfo = UserInfoModel.fromJson({
    userId: 9007199254740993n,
  });
  sent = [];
  reply = '{"code":200}';
  setHttpTransport(async (request) => {
    sent.push(request);
    return { status: 200, text: reply };
  });
  reporter = new BehaviorReporter();
});

test('reports what was done, without empty fields', async () => {
  reporter.currentPage = { pageUrl: '/square', pageName: '社区广场' };
  const target = { targetId: ' 42 ', targetName: ' ', searchKeyword: '苹果' };
  expect(await reporter.reportCurrentAction('详情页搜索', 'search', target)).toBe(true);
  expect(await reporter.report({ ...event, filterConditions: { city: 1 } }, { deviceId: ' ' })).toBe(true);
  expect(await reporter.report({ ...event, filterConditions: {} }, { deviceId: 'other' })).toBe(true);
  const always = {
    userId: 9007199254740993n,
    ...event,
    eventTime: '2024-03-07T09:05:03',
    stayDuration: 0,
    terminalType: 'android',
    sourceChannel: 'app',
  };
  expect(sent.map(({ body }) => decodeJson(String(body)))).toEqual([
    {
      ...always,
      deviceId: 'phone-1',
      pageUrl: '/square',
      pageName: '社区广场',
      targetId: '42',
      searchKeyword: '苹果',
    },
    { ...always, deviceId: 'phone-1', filterConditions: '{"city":1}' },
    { ...always, deviceId: 'other' },
  ]);
});

test('a failed report changes nothing for the resident, and an incomplete one is not sent', async () => {
  // The loading veil of another request has to stay.
  const uncover = loadingUtils.show();
  reply = '{"code":500,"msg":"忙"}';
  expect(await reporter.report(event)).toBe(false);
  expect(loadingUtils.isLoading).toBe(true);
  uncover();

  // A report that is refused with 401 doesn't sign the resident out.
  TokenService.to.token = 'token';
  reply = '{"code":401}';
  expect(await reporter.report(event)).toBe(false);
  expect(TokenService.to.hasToken).toBe(true);

  services.put(TokenService, new TokenService());
  expect(await reporter.report(event)).toBe(false);
  expect(await reporter.report({ ...event, categorySmall: ' ' }, { userId: 1 })).toBe(false);
  expect(await reporter.reportCurrentAction('分享内容', 'share')).toBe(false);
  expect(sent).toHaveLength(2);
});
