import { beforeEach, expect, test } from 'vitest';
import { services } from '@/app/core/services';
import { signInAtActivity } from '@/app/data/providers/community_life';
import { getEmploymentOrderDetail } from '@/app/data/providers/employment';
import { getImgtDetail } from '@/app/data/providers/imgt';
import { createPropertyPaymentOrder, getPropertyBillList } from '@/app/data/providers/property_payment';
import { TokenService } from '@/app/data/services/token_service';
import { setHttpTransport } from '@/platform/http_transport';

beforeEach(() => services.put(TokenService, new TokenService()));

const payBill = () =>
  createPropertyPaymentOrder({
    billId: 1,
    idempotencyKey: '1',
    subject: '物业费',
    channel: 'WX_APP',
    usePoints: false,
  });
const signIn = () => signInAtActivity(1, false, { latitude: 37.5, longitude: 122.1 });

test.each([
  ['操作成功', '创建物业支付订单失败', payBill],
  ['账单已关闭', '账单已关闭', payBill],
  ['操作成功', '签到失败', signIn],
  ['签到未成功', '签到未成功', signIn],
  ['查询成功', '内容不存在或已删除', () => getImgtDetail(1)],
  ['success', '未获取到订单详情', () => getEmploymentOrderDetail(1)],
])('an empty answer that says "%s" fails with "%s"', async (msg, reason, call) => {
  setHttpTransport(async () => ({ status: 200, text: JSON.stringify({ code: 200, msg, data: null }) }));
  await expect(call()).rejects.toThrow(reason);
});

test('reads a list of bills that comes with code 0', async () => {
  const text = '{"code":0,"msg":"操作成功","rows":[{"id":7}],"total":1}';
  setHttpTransport(async () => ({ status: 200, text }));
  expect((await getPropertyBillList('UNPAID', 1, 20)).rows).toMatchObject([{ id: 7 }]);
});
