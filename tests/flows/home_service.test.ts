import { expect, test } from 'vitest';
import { addressesOf } from '../../server/shared/addresses.ts';
import { catalogueOf } from '../../server/shared/catalogue.ts';
import { ordersOf } from '../../server/shared/orders.ts';
import { openApp, said, withBrowser } from './app.ts';

withBrowser();

/** From the services to the cashier, as a resident goes. */
async function bookCleaning() {
  const phone = await openApp({ as: '13800138000', at: '/mall/home-service' });
  const { page, screen, standIn } = phone;
  const errors: string[] = [];
  page.on('pageerror', ({ message }) => errors.push(message));
  const before = ordersOf(standIn.world).length;
  await screen('/mall/home-service').getByRole('button', { name: '保洁清洗' }).tap();
  await screen('/mall/service-list')
    .getByRole('button', { name: /日常保洁 刘阿姨/ })
    .tap();
  await page.getByRole('radio', { name: /4\s*小时/ }).tap();
  await page.getByRole('button', { name: '立即预约' }).tap();
  await page.getByRole('button', { name: '立即支付' }).tap();
  // Without a time, that is what comes first.
  await page
    .getByRole('radio', { name: /后天|周/ })
    .first()
    .tap();
  await page.getByRole('radio', { name: '14:00' }).tap();
  await page.getByRole('button', { name: '确认', exact: true }).tap();
  const form = screen('/mall/confirm-order');
  await form.getByLabel('备注').fill('门铃坏了，请敲门');
  // A look back at the service costs neither the time nor a word.
  await page.goBack();
  await page.getByRole('button', { name: '立即预约' }).tap();
  await form.getByRole('switch', { name: '原晶抵扣' }).tap();
  await page.getByRole('button', { name: '立即支付' }).tap();
  await screen('/mall/pay').waitFor();
  const placed = () => ordersOf(standIn.world).slice(0, ordersOf(standIn.world).length - before);
  // Banners that mustn't turn by themselves once threw whenever they came into sight.
  expect(errors).toEqual([]);
  return { ...phone, placed, confirm: page.getByRole('button', { name: '去支付' }) };
}

test('a service is booked once, whatever is tapped and cancelled on the way to paying it', async () => {
  const { page, screen, placed, confirm } = await bookCleaning();
  await page.getByRole('radio', { name: '微信支付' }).tap();
  await confirm.dblclick();
  await page.getByRole('button', { name: '取消付款' }).tap();
  await said(page, '已取消支付');
  await page.goBack();
  await screen('/mall/confirm-order').getByRole('button', { name: '立即支付' }).tap();
  // The way chosen last is still the way.
  await screen('/mall/pay').getByRole('radio', { name: '微信支付', checked: true }).waitFor();
  await screen('/mall/pay').getByRole('radio', { name: '账号支付' }).tap();
  await confirm.tap();
  for (const digit of '123456') await page.getByRole('button', { name: digit, exact: true }).tap();
  await page.getByRole('button', { name: '确定' }).tap();

  const success = screen('/mall/pay-success');
  await success.waitFor();
  const [order, ...others] = placed();
  expect(others).toEqual([]);
  expect(order).toMatchObject({ business: 'service', state: 2, fen: 16_800, points: 7080, spec: '4小时' });
  expect(order?.more.remark).toBe('门铃坏了，请敲门');
  await success.getByText('97.20').waitFor();
  // The form of what is paid doesn't come back.
  await page.goBack();
  await screen('/mall/home-service').waitFor();
});

test('a service that costs more by now is paid as the cashier then shows it, with the next tap', async () => {
  const { page, screen, standIn, placed, confirm } = await bookCleaning();
  const cashier = screen('/mall/pay');
  await cashier.getByText('97.20').waitFor();
  const cleaning = catalogueOf(standIn.world).products.find(({ name }) => name === '家庭日常保洁');
  for (const spec of cleaning?.specs ?? []) spec.fen += 1000;
  await page.getByRole('radio', { name: '支付宝支付' }).tap();
  await confirm.tap();
  await said(page, '金额有变化');
  await cashier.getByText('107.20').waitFor();
  await confirm.tap();
  await page.getByText('¥107.20', { exact: true }).last().waitFor();
  await page.getByRole('button', { name: '付款', exact: true }).tap();
  await screen('/mall/pay-success').getByText('107.20').waitFor();
  expect(placed()).toHaveLength(1);
});

test('a booking that gets lost on its way costs nobody the form, and the next tap pays it once', async () => {
  const { page, screen, standIn, placed, confirm } = await bookCleaning();
  await page.getByRole('radio', { name: '支付宝支付' }).tap();
  standIn.control.next('visit/app/ser/order/buyProduct', { drop: true });
  await confirm.tap();
  await said(page, '网络连接失败');
  standIn.control.next('visit/app/ser/order/buyProduct', { lose: true });
  await confirm.tap();
  await page.getByRole('button', { name: '付款', exact: true }).tap();
  await screen('/mall/pay-success').waitFor();
  expect(placed().map(({ state }) => state)).toEqual([2]);
});

test('an address that came from elsewhere is there when the next order needs it', async () => {
  const { page, screen, standIn } = await openApp({ as: '13800138000', at: '/mall/address-select' });
  const addresses = screen('/mall/address-select');
  await addresses.getByText('我的收货地址').waitFor();
  const [first] = addressesOf(standIn.world);
  if (!first) throw new Error('nobody has an address');
  await page.goBack();
  addressesOf(standIn.world).push({ ...first, id: standIn.world.newId(), house: '9栋901' });
  await page.evaluate("void nav.push('/mall/address-select')");
  await addresses.getByText(/9栋901/).waitFor();
});
