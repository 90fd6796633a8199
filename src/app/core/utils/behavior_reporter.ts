import { TokenService } from '@/app/data/services/token_service';
import { localTimeText } from './common';
import { DeviceIdUtils } from './device_id_utils';
import { DioHttp } from './dio_http';
import { encodeJson, type Int64, type Json } from './json_value';

export interface BehaviorEvent {
  /** The kind: "browse", "click", "login", "share", "search", "follow", "like", "collect", "publish", "order"… */
  eventLevel1: string;
  /** What was done or seen, as "分享内容". */
  categorySmall: string;
  pageUrl?: string;
  pageName?: string;
  targetId?: string;
  targetName?: string;
  searchKeyword?: string;
  filterConditions?: Json;
  sortMethod?: string;
}

export interface BehaviorPageContext {
  pageUrl: string;
  pageName: string;
}

type Target = Pick<BehaviorEvent, 'targetId' | 'targetName' | 'searchKeyword'>;

const loginNames = { sms: '手机验证码登录', guest: '游客登录' };
export type LoginBehaviorMethod = keyof typeof loginNames;

/** Reports to the server what residents do. Resolves to whether the report arrived; failures are silent. */
export class BehaviorReporter {
  static readonly instance = new BehaviorReporter();

  /** The page on which actions are reported; set by the page trackers. */
  currentPage?: BehaviorPageContext;

  async report(event: BehaviorEvent, from: { userId?: Int64; deviceId?: string } = {}): Promise<boolean> {
    const { eventLevel1, categorySmall, filterConditions = {}, ...texts } = event;
    const userId = from.userId ?? TokenService.userId;
    if (userId <= 0 || !eventLevel1.trim() || !categorySmall.trim()) return false;
    const eventTime = localTimeText().replace(' ', 'T');
    try {
      const filled = Object.entries({
        ...texts,
        deviceId: from.deviceId?.trim() || (await DeviceIdUtils.getDeviceId()),
        filterConditions: Object.keys(filterConditions).length > 0 ? encodeJson(filterConditions) : '',
      })
        .map(([key, text]) => [key, text?.trim()])
        .filter(([, text]) => text);
      await DioHttp.post('behavior/behavior/api/report', {
        extra: { inBackground: true },
        data: {
          userId,
          eventLevel1,
          categorySmall,
          eventTime,
          stayDuration: 0,
          // The server expects "android" from every phone.
          terminalType: 'android',
          sourceChannel: 'app',
          ...Object.fromEntries(filled),
        },
      });
      return true;
    } catch {
      return false;
    }
  }

  /** Reports an action on the current page. Does nothing on pages that aren't tracked. */
  async reportCurrentAction(
    categorySmall: string,
    eventLevel1: string,
    target: Target = {},
  ): Promise<boolean> {
    if (!this.currentPage) return false;
    return this.report({ eventLevel1, categorySmall, ...target, ...this.currentPage });
  }

  reportLoginSuccess(deviceId: string, method: LoginBehaviorMethod, userId: Int64): Promise<boolean> {
    const page = { pageUrl: '/login', pageName: '登录' };
    const event = { eventLevel1: 'login', categorySmall: loginNames[method], ...page };
    return this.report(event, { userId, deviceId });
  }
}
