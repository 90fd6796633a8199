import { services } from '@/app/core/services';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import { getCommunityStats } from '@/app/data/providers/mine';
import { wait, withTimeout } from '@/platform/clock';
import { AppLocationService } from './app_location_service';
import { DeepLinkService } from './deep_link_service';
import { DfuService } from './dfu_service';
import { DictionaryService } from './dictionary_service';
import { reportStartupLocation } from './localized_recommendation';
import { LocationReportService } from './location_report_service';
import { LoggerService, printDebug } from './logger_service';
import { TokenService } from './token_service';
import { UmengPushService } from './umeng_push_service';
import { WechatPaymentService } from './wechat_payment_service';
import { WechatShareService } from './wechat_share_service';

let started: Promise<void> | undefined;
const added = new Map<string, () => unknown>();

/** One service that can't start must not keep the others from starting. */
async function step(name: string, action: () => unknown) {
  try {
    await action();
  } catch (error) {
    printDebug(`[AppBootstrap] ${name} failed: ${error}\n${error instanceof Error ? error.stack : ''}`);
  }
}

async function start() {
  services.put(TokenService, await new TokenService().init());
  await withTimeout(5000, recogniseResident()).catch(() => undefined);
  services.put(DeepLinkService, new DeepLinkService().init());
  services.put(LoggerService, new LoggerService());
  services.put(DfuService, new DfuService());
  services.put(AppLocationService, new AppLocationService());
  services.put(LocationReportService, new LocationReportService(AppLocationService.to));
  services.put(DictionaryService, new DictionaryService());
  services.put(WechatPaymentService, new WechatPaymentService());
  services.put(WechatShareService, new WechatShareService());
  services.put(UmengPushService, new UmengPushService());
  getReady();
}

/** If the stored user info can't be read, loads it from the resident's profile card. Retries until it succeeds. */
async function recogniseResident() {
  while (TokenService.isSignedIn && TokenService.userId === 0) {
    const { token } = TokenService.to;
    const card = await getCommunityStats().catch(() => undefined);
    if (card && card.userId > 0 && token === TokenService.to.token)
      return TokenService.to.saveUserInfo(UserInfoModel.fromJson(card));
    await wait(10_000);
  }
}

async function getReady() {
  // Comes first, because `AuthGateController` waits for the outcome of an interrupted payment.
  step('wechat payment', () => WechatPaymentService.to.init());
  step('dfu', () => DfuService.to.init());
  step('location', getLocationReady);
  step('push', () => UmengPushService.to.init());
  for (const [name, add] of added) step(name, add);
  await step('dictionary', () => DictionaryService.to.init());
  await wait(600);
  if (TokenService.isSignedIn) DictionaryService.to.refreshAfterLogin();
}

/** May take long: it waits for the resident's answers to the consent and permission dialogs. */
async function getLocationReady() {
  await AppLocationService.to.init();
  await services.find(LocationReportService).init();
  await reportStartupLocation(AppLocationService.to);
}

/** Starts the services that live as long as the app, once per process. */
export const AppBootstrapService = {
  /** Registers the service of a feature module, which then starts with the others. */
  add(name: string, start: () => unknown) {
    added.set(name, start);
  },

  /** Resolves when all services are registered. They get ready in the background. Can be repeated after a failure. */
  ensureStarted(): Promise<void> {
    started ??= start().catch((error) => {
      started = undefined;
      throw error;
    });
    return started;
  },
};
