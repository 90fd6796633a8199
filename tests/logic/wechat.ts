import { services } from '@/app/core/services';
import { WechatPaymentService } from '@/app/data/services/wechat_payment_service';
import { ScriptedWechat } from '@/platform/scripted_payments';
import { settings } from '@/settings';

/** Starts WeChat payments as after a restart of the app: only what the phone has stored is left. */
export function startWithWechat(): ScriptedWechat {
  settings.wechatAppId = 'wx0123456789abcdef';
  const wechat = new ScriptedWechat('manual');
  services.put(WechatPaymentService, new WechatPaymentService(wechat));
  return wechat;
}
