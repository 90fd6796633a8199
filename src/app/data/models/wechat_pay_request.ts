import { countRule, model, textRule } from '@/app/core/utils/readers';

const text = textRule();
const wxPackage = textRule({ pick: 'filled', fallback: 'Sign=WXPay' })('wxPackage', 'package');

/** The parameters of a WeChat payment, whose spelling differs between areas of the server. */
export const WechatPayRequest = model({
  appId: text('appId', 'appid'),
  partnerId: text('partnerId', 'partnerid'),
  prepayId: (json) =>
    text('prepayId', 'prepayid')(json) || (/^prepay_id=(.+)/.exec(wxPackage(json))?.[1] ?? ''),
  package: wxPackage,
  nonceStr: text('nonceStr', 'noncestr'),
  timestamp: countRule()('timestamp', 'timeStamp'),
  sign: text('sign', 'paySign'),
});
