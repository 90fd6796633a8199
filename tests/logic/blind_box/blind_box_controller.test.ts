import { beforeEach, expect, test, vi } from 'vitest';
import { emptySnapshot, mergePool, mergeSnapshot } from '@/app/data/models/blind_box_models';
import * as blindBox from '@/app/data/providers/blind_box';
import { BlindBoxController } from '@/app/modules/blind_box/controllers/blind_box_controller';
import { time } from '../time.ts';

const known = mergeSnapshot(emptySnapshot, {
  poolNo: 20,
  poolA: { status: 'RUNNING', totalUnits: 12_345, remainingSeconds: 90 },
  orderCount: 500,
  lastEffectiveNickname: '阿明',
});

test.each([
  ['only some fields', { poolNo: '20', orderCount: 501 }, { orderCount: 501, poolA: known.poolA }],
  [
    'null values',
    { orderCount: null, lastEffectiveNickname: null },
    { orderCount: 0, lastEffectiveNickname: '阿明' },
  ],
  ['a new pool number', { poolNo: 21 }, { ...emptySnapshot, poolNo: '21' }],
])('merges an event with %s into the known pool data', (_, event, expected) =>
  expect(mergeSnapshot(known, event)).toMatchObject(expected),
);

test.each([
  [{ status: ' draft ', remainingSeconds: 5 }, undefined],
  [{ status: 'ENDED' }, undefined],
  [{ remainingSeconds: '70' }, 70],
  [{ remainingSeconds: 90.5 }, undefined],
  [{ remainingSeconds: -5 }, 0],
  [{ remainingSeconds: 2 ** 31 + 1 }, undefined],
  [{}, 90],
])('after %o the countdown is %s', (news, seconds) =>
  expect(mergePool(known.poolA, news).remainingSeconds).toBe(seconds),
);

/** Every connection that was opened. The test accepts, sends and ends as the server would. */
let links: { signal: AbortSignal; accept: () => void; send: (event: object) => void; end: () => void }[] = [];
const watch: typeof blindBox.watchPool = async function* (signal, accept) {
  const events: object[] = [];
  let wake = () => {};
  let isOver = false;
  const woken = () =>
    new Promise<void>((resolve) => {
      wake = resolve;
    });
  links.push({
    signal,
    accept,
    send: (event) => {
      events.push(event);
      wake();
    },
    end: () => {
      isOver = true;
      wake();
    },
  });
  while (!isOver) {
    await woken();
    for (const event of events.splice(0)) yield event as never;
  }
};

const last = () => links.at(-1) as (typeof links)[0];
const seconds = 1000;

beforeEach(() => {
  links = [];
  time.stop();
  vi.spyOn(blindBox, 'watchPool').mockImplementation(watch);
});

test('pool data stays visible and counts down while the connection is lost, and reconnects by itself', async () => {
  const box = new BlindBoxController();
  box.onInit();
  await time.settle();
  last().accept();
  last().send({ poolNo: '7', poolA: { remainingSeconds: 100 }, orderCount: 3 });
  await time.advance(10 * seconds);
  expect(box.countdownLabel).toBe('开奖倒计时：00:01:30');

  last().end();
  await time.advance(2 * seconds);
  expect(box.connectionError).toBe('实时连接已断开，正在重连（当前为上次数据）');
  expect(box.snapshot.orderCount).toBe(3);
  expect(links).toHaveLength(1);
  await time.advance(4 * seconds);
  expect(links).toHaveLength(2);
  expect(box.connectionError).toBe('');
  // An event for pool B alone doesn't touch the countdown of pool A.
  last().accept();
  last().send({ poolB: { totalUnits: 5 } });
  await time.advance(4 * seconds);
  expect(box.poolCountdown.left).toBe(80);

  box.onClose();
  expect(last().signal.aborted).toBe(true);
  await time.advance(100 * seconds);
  expect(links).toHaveLength(2);
});

test('reconnects after a minute without an accepted connection, but not when an accepted one is silent', async () => {
  const box = new BlindBoxController();
  box.onInit();
  await time.advance(61 * seconds);
  expect(box.connectionError).toBe('暂时无法连接奖池，正在重连');
  await time.advance(5 * seconds);
  expect(links.map(({ signal }) => signal.aborted)).toEqual([true, false]);
  last().accept();
  await time.advance(600 * seconds);
  expect(links).toHaveLength(2);
  expect([box.connecting, box.hasPoolData]).toEqual([false, false]);
  box.onClose();
});
