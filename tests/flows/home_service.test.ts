/*
 * Takes a resident through booking and paying for a cleaning service, then compares the screen
 * with the orders kept in `standIn.world`. `bookCleaning` does the part that three tests share: it
 * fills in the form, stops at the cashier with nothing paid yet, and returns the phone together
 * with `placed` and `confirm`. Those tests then disturb the payment, by cancelling it, raising the
 * price or losing requests, and expect a single order at the end. The last test needs no booking:
 * it changes the stored addresses between two visits to the same page.
 */
import { expect, test } from 'vitest';
import { addressesOf } from '../../server/shared/addresses.ts';
import { catalogueOf } from '../../server/shared/catalogue.ts';
import { ordersOf, states } from '../../server/shared/orders.ts';
import { xiaoman } from '../residents.ts';
import { expectMessage, openApp, openPage, typePayPassword, withBrowser } from './app.ts';

withBrowser();

/** Chooses a cleaning service and goes on to the page where it is paid. */
async function bookCleaning() {
  const phone = await openApp({ as: xiaoman, at: '/mall/home-service' });
  const { page, screen, standIn } = phone;
  const errors: string[] = [];
  page.on('pageerror', ({ message }) => errors.push(message));
  // Counted before anything is booked, so that `placed` can leave out the orders that the resident
  // already had.
  const before = ordersOf(standIn.world).length;
  await screen('/mall/home-service').getByRole('button', { name: '保洁清洗' }).tap();
  await screen('/mall/service-list')
    .getByRole('button', { name: /日常保洁 刘阿姨/ })
    .tap();
  await page.getByRole('radio', { name: /4\s*小时/ }).tap();
  await page.getByRole('button', { name: '立即预约' }).tap();
  const form = screen('/mall/confirm-order');
  await form.getByText('林小满女士').waitFor();
  await page.getByRole('button', { name: '立即支付' }).tap();
  // No time is chosen yet, so the app asks for it first.
  await page
    .getByRole('radio', { name: /后天|周/ })
    .first()
    .tap();
  await page.getByRole('radio', { name: '14:00' }).tap();
  await page.getByRole('button', { name: '确认', exact: true }).tap();
  await form.getByLabel('备注').fill('门铃坏了，请敲门');
  // Going back to the service keeps the chosen time and the remark.
  await page.goBack();
  await page.getByRole('button', { name: '立即预约' }).tap();
  await form.getByRole('switch', { name: '原晶抵扣' }).tap();
  // The form asks for no time on this tap. Had the time been lost on the way back, the app would
  // ask again and the wait for the cashier would fail.
  await page.getByRole('button', { name: '立即支付' }).tap();
  await screen('/mall/pay').waitFor();
  // Relies on new orders being put at the front of the list: with 5 orders before and 6 now,
  // `slice(0, 1)` returns just the new one.
  const placed = () => ordersOf(standIn.world).slice(0, ordersOf(standIn.world).length - before);
  // A `Carousel` without autoplay must not throw when it becomes visible.
  expect(errors).toEqual([]);
  return { ...phone, placed, confirm: page.getByRole('button', { name: '去支付' }) };
}

test('a service is booked only once despite a double tap, a cancelled payment and going back', async () => {
  const { page, screen, placed, confirm } = await bookCleaning();
  await page.getByRole('radio', { name: '微信支付' }).tap();
  // Neither the second tap here nor the second visit to the form may create another order, which
  // the check of `others` proves.
  await confirm.dblclick();
  await page.getByRole('button', { name: '取消付款' }).tap();
  await expectMessage(page, '已取消支付');
  await page.goBack();
  await screen('/mall/confirm-order').getByRole('button', { name: '立即支付' }).tap();
  // The payment method chosen last is still selected.
  await screen('/mall/pay').getByRole('radio', { name: '微信支付', checked: true }).waitFor();
  await screen('/mall/pay').getByRole('radio', { name: '账号支付' }).tap();
  await confirm.tap();
  await typePayPassword(page);

  const success = screen('/mall/pay-success');
  await success.waitFor();
  const [order, ...others] = placed();
  expect(others).toEqual([]);
  // `fen` keeps the full price. The points are stored beside it, each worth one fen: 16,800 -
  // 7,080 = 9,720, the 97.20 on the success page.
  expect(order).toMatchObject({
    business: 'service',
    state: states.service.paid,
    fen: 16_800,
    points: 7080,
    spec: '4小时',
  });
  expect(order?.more.remark).toBe('门铃坏了，请敲门');
  await success.getByText('97.20').waitFor();
  // Going back skips the form of the paid order.
  await page.goBack();
  await screen('/mall/home-service').waitFor();
});

test('if a service has become dearer, the new price is shown first and paid with the next tap', async () => {
  const { page, screen, standIn, placed, confirm } = await bookCleaning();
  const cashier = screen('/mall/pay');
  // The old price has to be on the screen before it is raised. Otherwise the cashier could load
  // the new one at once, and nothing would have changed for the resident.
  await cashier.getByText('97.20').waitFor();
  const cleaning = catalogueOf(standIn.world).products.find(({ name }) => name === '家庭日常保洁');
  // Adds 10.00 to every variant, so the sum grows from 97.20 to 107.20 while the deduction for
  // points stays the same.
  for (const spec of cleaning?.specs ?? []) spec.fen += 1000;
  await page.getByRole('radio', { name: '支付宝支付' }).tap();
  await confirm.tap();
  await expectMessage(page, '金额有变化');
  await cashier.getByText('107.20').waitFor();
  await confirm.tap();
  await page.getByText('¥107.20', { exact: true }).last().waitFor();
  await page.getByRole('button', { name: '付款', exact: true }).tap();
  await screen('/mall/pay-success').getByText('107.20').waitFor();
  expect(placed()).toHaveLength(1);
});

test('after a lost booking request, the next tap books the service and pays it once', async () => {
  const { page, screen, standIn, placed, confirm } = await bookCleaning();
  await page.getByRole('radio', { name: '支付宝支付' }).tap();
  standIn.control.next('visit/app/ser/order/buyProduct', { loseRequest: true });
  await confirm.tap();
  await expectMessage(page, '网络连接失败');
  // This time the resident sees no failure: the same tap has to lead on to the payment, although
  // the answer to the booking never arrived.
  standIn.control.next('visit/app/ser/order/buyProduct', { loseResponse: true });
  await confirm.tap();
  await page.getByRole('button', { name: '付款', exact: true }).tap();
  await screen('/mall/pay-success').waitFor();
  // Compares the whole list of states, so an unpaid or cancelled duplicate would fail as well.
  expect(placed().map(({ state }) => state)).toEqual([states.service.paid]);
});

test('an address added elsewhere is listed when the page of addresses is opened again', async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman, at: '/mall/address-select' });
  const addresses = screen('/mall/address-select');
  await addresses.getByText('我的收货地址').waitFor();
  const [first] = addressesOf(standIn.world);
  if (!first) throw new Error('nobody has an address');
  await page.goBack();
  // The copy differs from the first address only in its id and house number, so 9栋901 can't be
  // found on the page unless the list was loaded again.
  addressesOf(standIn.world).push({ ...first, id: standIn.world.newId(), house: '9栋901' });
  await openPage(page, '/mall/address-select');
  await addresses.getByText(/9栋901/).waitFor();
});
