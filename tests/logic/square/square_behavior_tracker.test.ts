import { beforeEach, expect, test } from 'vitest';
import { nav } from '@/app/core/navigation/navigator';
import { type BehaviorEvent, BehaviorReporter } from '@/app/core/utils/behavior_reporter';
import { SquareBehaviorTracker } from '@/app/modules/square/behavior/square_behavior_tracker';
import { openBlankPages } from '../blank_pages.ts';

let told: string[];
let reporter: BehaviorReporter;
let tracker: SquareBehaviorTracker;

beforeEach(async () => {
  told = [];
  reporter = new BehaviorReporter();
  reporter.report = async (event: BehaviorEvent) => {
    const { eventLevel1, categorySmall, pageUrl, targetId, targetName } = event;
    told.push([eventLevel1, categorySmall, pageUrl, targetId, targetName].filter(Boolean).join(' '));
    return true;
  };
  await openBlankPages('/main/tab', '/square/video/info', '/user/follow', '/wallet');
  tracker = new SquareBehaviorTracker(reporter);
  tracker.start();
});

const open = async (name: string, args?: unknown) => {
  nav.push(name, args as never);
  await expect.poll(() => nav.current).toBe(name);
};

test('reports the channels, videos and neighbours that were viewed, and the navigation between them', async () => {
  tracker.showEmbeddedPage(1);
  tracker.selectEmbeddedPage(1);
  tracker.selectEmbeddedPage(0);
  await open('/square/video/info', { id: 42, title: '包饺子' });
  tracker.recordShare(42, '包饺子');
  await open('/user/follow', 7);
  nav.pop();
  await open('/wallet');
  expect(reporter.currentPage).toBeUndefined();
  tracker.recordLike(true, 7);
  nav.popUntil('/main/tab');
  tracker.hideEmbeddedPage('我的');
  expect(told).toEqual([
    'browse 广场发现 /square/home/discovery',
    'click 切换广场频道 /square/home/discovery 社区广场-关注',
    'browse 关注内容流 /square/home/follow',
    'click 页面跳转 /square/home/follow 42 视频详情',
    'browse 视频内容 /square/video/info 42 包饺子',
    'share 分享内容 /square/video/info 42 包饺子',
    'click 页面跳转 /square/video/info 7 用户主页',
    'browse 广场用户 /user/follow 7',
    'click 返回 /user/follow 视频详情',
    'browse 视频内容 /square/video/info 42 包饺子',
    'click 页面跳转 /square/video/info /wallet',
    'like 点赞内容 /square/home/follow 7',
    'browse 视频内容 /square/video/info 42 包饺子',
    'click 返回 /square/video/info 社区广场-关注',
    'browse 关注内容流 /square/home/follow',
    'click 切换主导航 /square/home/follow 我的',
  ]);
  expect(reporter.currentPage).toBeUndefined();
});
