import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { nav } from '@/app/core/navigation/navigator';
import * as payPassword from '@/app/core/payment/pay_password';
import { services } from '@/app/core/services';
import * as dialogs from '@/app/core/widgets/confirm_dialog';
import { getSocialAssistHomeList } from '@/app/data/providers/community_life';
import { WechatPaymentService } from '@/app/data/services/wechat_payment_service';
import { SocialAssistHelpController } from '@/app/modules/community_life/social_assist/controllers/social_assist_help_controller';
import { ScriptedWechat } from '@/platform/scripted_payments';
import { settings } from '@/settings';
import { held } from '../../../server/shared/ledger.ts';
import { paymentsOf, settle } from '../../../server/shared/payments.ts';
import type { StandIn } from '../../../server/stand_in.ts';
import { eventually } from '../eventually.ts';
import { signIn, startServer, stopServer, xiaoman } from '../stand_in.ts';

let server: StandIn;
beforeEach(async () => {
  settings.wechatAppId = 'wx0123456789abcdef';
  server = await startServer();
});
afterEach(stopServer);

test('a gift that WeChat says nothing about is asked about until it is found, and then not given again', async () => {
  const giver = signIn(xiaoman);
  const points = held(server.world, giver, 'points');
  const wechat = new ScriptedWechat('manual');
  services.put(WechatPaymentService, new WechatPaymentService(wechat));
  vi.spyOn(payPassword, 'askPayPassword').mockResolvedValue('123456');
  vi.spyOn(nav, 'replace').mockResolvedValue(undefined);
  const ask = vi.spyOn(dialogs, 'askConfirm').mockResolvedValue(true);
  const [project] = (await getSocialAssistHomeList(1, 1)).rows;
  const open = () => {
    const form = new SocialAssistHelpController({ args: project, isOpen: true } as never);
    form.chooseFixedAmount('30');
    return form;
  };
  const giveByWechat = async (form: SocialAssistHelpController) => {
    const before = wechat.payments.length;
    form.choosePayType('wechat');
    const done = form.submit();
    await eventually(() => expect(wechat.payments.length).toBe(before + 1));
    return { done };
  };
  const given = () =>
    paymentsOf(server.world).all.filter(({ purpose, state }) => purpose === 'donation' && state === 'paid');
  const before = given().length;

  await giveByWechat(open());
  const [first] = paymentsOf(server.world).all.slice(-1);
  // The page was left; on the next one another try is given up.
  const form = open();
  const { done } = await giveByWechat(form);
  wechat.reply({ type: 'pay', errCode: -2, prepayId: wechat.payments.at(-1)?.prepayId ?? '' });
  await done;
  form.choosePayType('balance');
  ask.mockClear().mockResolvedValue(false);
  await form.submit();
  expect(ask.mock.calls).toEqual([[expect.objectContaining({ confirmText: '继续支付' })]]);
  expect(given()).toHaveLength(before);

  if (first) settle(server.world, first);
  await open().submit();
  expect(ask).toHaveBeenLastCalledWith(
    expect.objectContaining({ message: '您之前捐的30元已经到账，感谢您的爱心帮助' }),
  );
  expect(given()).toHaveLength(before + 1);
  // As many as its record says.
  expect(held(server.world, giver, 'points')).toBe(points + 30);
});
