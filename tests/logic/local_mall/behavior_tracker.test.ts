import { afterEach, beforeEach, expect, test } from 'vitest';
import type { Entry } from '@/app/core/navigation/entry';
import { type NavigationEvent, nav } from '@/app/core/navigation/navigator';
import type { BehaviorEvent, BehaviorReporter } from '@/app/core/utils/behavior_reporter';
import { mallProduct } from '@/app/data/models/mall_product';
import { LocalMallBehaviorTracker } from '@/app/modules/local_mall/local_mall_behavior_tracker';

let sent: string[];
let tracker: LocalMallBehaviorTracker;

beforeEach(() => {
  sent = [];
  const report = async (event: BehaviorEvent) => {
    const { eventLevel1, categorySmall, pageUrl, targetId, targetName } = event;
    return sent.push([eventLevel1, categorySmall, pageUrl, targetId, targetName].join(' ').trim()) > 0;
  };
  tracker = new LocalMallBehaviorTracker({ report } as BehaviorReporter);
  tracker.start();
  // After another sign-in.
  tracker.start();
});
afterEach(() => nav.observers.clear());

const go = (kind: NavigationEvent['kind'], name: string, other: string, args?: unknown) => {
  const event = { kind, page: { name, args } as Entry, other: { name: other } as Entry };
  for (const tell of nav.observers) tell(event);
  return sent.splice(0);
};

test('reports visited pages and the navigation between them', () => {
  tracker.showEmbeddedHome();
  tracker.showEmbeddedHome();
  expect(sent.splice(0)).toEqual(['browse 本地商圈首页 /main/tab/local-mall']);
  expect(go('push', '/mall/shop-detail', '/main/tab', { tenantId: 12 })).toEqual([
    'click 页面跳转 /main/tab/local-mall 12 商圈店铺详情',
    'browse 店铺详情 /mall/shop-detail 12',
  ]);
  expect(go('pop', '/mall/shop-detail', '/main/tab')).toEqual([
    'click 返回 /mall/shop-detail  /main/tab',
    'browse 本地商圈首页 /main/tab/local-mall',
  ]);
  const product = mallProduct({ productId: 7, title: '牛肉面' });
  expect(go('push', '/mall/group-detail', '/main/tab', { product })[1]).toBe(
    'browse 团购商品详情 /mall/group-detail 7 牛肉面',
  );
});

test('reports nothing that happens outside the mall', () => {
  expect(go('push', '/settings', '/main/tab')).toEqual([]);
  tracker.recordClick('联系商家');
  tracker.showEmbeddedHome();
  tracker.hideEmbeddedHome('社区广场');
  tracker.hideEmbeddedHome('我的');
  tracker.recordClick('联系商家');
  expect(sent.slice(1)).toEqual(['click 切换主导航 /main/tab/local-mall  社区广场']);
});
