import { expect, test } from 'vitest';
import { CommunityGroupbuyOrderController } from '@/app/modules/local_mall/groupbuy/controllers/community_groupbuy_order_controller';
import { ordersOf } from '../../../server/shared/orders.ts';
import { entryOf } from '../entry_of.ts';
import { server, signIn, withServer, xiaoman } from '../stand_in.ts';

withServer();

test('refreshing the list of orders also updates the numbers on its tabs', async () => {
  const { world } = server;
  const buyer = signIn(xiaoman);
  const page = new CommunityGroupbuyOrderController(entryOf());
  const [all, toSend, onItsWay] = page.lists.tabs;
  const waiting = () => [toSend?.badge?.(), onItsWay?.badge?.()];
  await all?.list.open();
  await expect.poll(waiting).toEqual([1, 1]);
  const sent = ordersOf(world).find(
    (one) => one.business === 'group' && one.buyer === buyer && one.state === 2,
  );
  if (sent) sent.state = 3;
  await all?.list.refresh();
  await expect.poll(waiting).toEqual([0, 2]);
});
