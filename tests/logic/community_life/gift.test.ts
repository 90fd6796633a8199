import { beforeEach, expect, type Mock, test, vi } from 'vitest';
import { nav } from '@/app/core/navigation/navigator';
import * as payPassword from '@/app/core/payment/pay_password';
import * as dialogs from '@/app/core/widgets/confirm_dialog';
import type { SocialAssistModel } from '@/app/data/models/social_assist';
import { getSocialAssistHomeList } from '@/app/data/providers/community_life';
import { SocialAssistHelpController } from '@/app/modules/community_life/social_assist/controllers/social_assist_help_controller';
import { SocialAssistRecordController } from '@/app/modules/community_life/social_assist/controllers/social_assist_record_controller';
import type { ScriptedWechat } from '@/platform/scripted_payments';
import { balanceOf } from '../../../server/shared/ledger.ts';
import { paymentsOf, settle } from '../../../server/shared/payments.ts';
import type { Resident } from '../../../server/world.ts';
import { entryOf } from '../entry_of.ts';
import { eventually } from '../eventually.ts';
import { server, signIn, withServer, xiaoman } from '../stand_in.ts';
import { startWithWechat } from '../wechat.ts';

withServer();

let giver: Resident;
let wechat: ScriptedWechat;
let project: SocialAssistModel | undefined;
let ask: Mock<typeof dialogs.askConfirm>;

beforeEach(async () => {
  giver = signIn(xiaoman);
  wechat = startWithWechat();
  vi.spyOn(payPassword, 'askPayPassword').mockResolvedValue('123456');
  vi.spyOn(nav, 'push').mockResolvedValue(undefined);
  ask = vi.spyOn(dialogs, 'askConfirm').mockResolvedValue(true);
  [project] = (await getSocialAssistHomeList(1, 1)).rows;
});

const open = () => {
  const form = new SocialAssistHelpController(entryOf(project, { replace: nav.push }));
  form.chooseFixedAmount('30');
  return form;
};
/** Starts a donation by WeChat, which hasn't replied yet. */
async function giveByWechat(form = open()) {
  const before = wechat.payments.length;
  form.choosePayType('wechat');
  const done = form.submit();
  await eventually(() => expect(wechat.payments.length).toBe(before + 1));
  return { done, prepayId: wechat.payments.at(-1)?.prepayId ?? '' };
}
const payments = () => paymentsOf(server.world).all.filter(({ purpose }) => purpose === 'donation');
const given = () => payments().filter(({ state }) => state === 'paid').length;

test('asks before the next donation while an earlier WeChat payment is unconfirmed, and after it has arrived', async () => {
  const points = balanceOf(server.world, giver, 'points');
  const before = given();
  await giveByWechat();
  const first = payments().at(-1) ?? expect.fail('nothing was given');
  // The resident opens the page anew, and cancels a second payment in WeChat.
  const form = open();
  const { done, prepayId } = await giveByWechat(form);
  wechat.reply({ type: 'pay', errCode: -2, prepayId });
  await done;
  form.choosePayType('balance');
  ask.mockClear().mockResolvedValue(false);
  await form.submit();
  expect(ask.mock.calls).toEqual([[expect.objectContaining({ confirmText: '继续支付' })]]);
  expect(given()).toBe(before);

  settle(server.world, first);
  await open().submit();
  const message = '您之前捐的30元已经到账，还要再捐30元吗？';
  expect(ask).toHaveBeenLastCalledWith(expect.objectContaining({ message }));
  expect(given()).toBe(before + 1);
  // One point for each yuan, as the donation record shows.
  expect(balanceOf(server.world, giver, 'points')).toBe(points + 30);
});

test("doesn't ask before the next donation when WeChat has confirmed the last one after a restart", async () => {
  const before = given();
  const { prepayId } = await giveByWechat();
  settle(server.world, payments().at(-1) ?? expect.fail('nothing was given'));
  wechat = startWithWechat();
  wechat.reply({ type: 'pay', errCode: 0, prepayId });
  await eventually(() => expect(nav.push).toHaveBeenCalledWith('/social/assist/record', { tab: 1 }));
  await open().submit();
  expect(ask.mock.calls).toEqual([[expect.objectContaining({ title: '帮助成功' })]]);
  expect(given()).toBe(before + 2);
});

test('the records below the form show the new donation', async () => {
  const { lists } = new SocialAssistRecordController(entryOf({ tab: 1 }));
  await lists.renew();
  await open().submit();
  await eventually(() => expect(lists.tabs[1]?.list.items).toMatchObject([{ money: '30.00' }]));
});
