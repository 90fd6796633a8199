import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TokenService } from '@/app/data/services/token_service';
import { PetManagerApi } from '@/app/modules/pet_manager/data/pet_manager_api';
import { PetSocketConnection } from '@/app/modules/pet_manager/services/pet_socket_connection';
import { PetSocketReconnectBackoff } from '@/app/modules/pet_manager/services/pet_socket_reconnect';
import { eventually } from '../eventually.ts';
import { server, signIn, signOut, withServer, xiaoman } from '../stand_in.ts';
import { time } from '../time.ts';

withServer({ as: xiaoman });

let connection: PetSocketConnection;
const onLost = vi.fn(() => true);

const opened = vi.fn();
/** The sockets are real, but the app's timers only run when a test advances the clock. */

beforeEach(() => {
  time.stop();
  vi.clearAllMocks();
  connection = new PetSocketConnection({
    address: PetManagerApi.imWs,
    query: (token) => ({ token }),
    onReady: opened,
    onFrame: () => undefined,
    onLost,
  });
});
afterEach(() => {
  connection.close();
});

test('reconnect delays double from 1 s to 30 s and vary by a fifth', () => {
  const delays = (random: number) => {
    vi.spyOn(Math, 'random').mockReturnValue(random);
    const backoff = new PetSocketReconnectBackoff();
    return Array.from({ length: 7 }, () => backoff.nextDelay());
  };
  expect(delays(0)).toEqual([800, 1600, 3200, 6400, 12_800, 24_000, 24_000]);
  expect(delays(0.999999)).toEqual([1200, 2400, 4800, 9600, 19_200, 30_000, 30_000]);
});

test('simultaneous callers share one attempt, which fails after 10 s without a handshake and is repeated', async () => {
  server.control.next('/im', { delay: 60_000 });
  const arrived = vi.spyOn(server.control, 'take');
  const attempts = Promise.allSettled([connection.connect(), connection.connect()]);
  await eventually(() => expect(arrived).toHaveBeenCalledOnce());
  await time.advance(9_999);
  expect(connection.isIdle).toBe(false);
  await time.advance(1);
  expect((await attempts).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  await time.advance(1_200);
  await eventually(() => expect(opened).toHaveBeenCalledOnce());
});

test('a connection that is refused for an expired token signs the resident out', async () => {
  TokenService.to.token = 'expired';
  await expect(connection.connect()).rejects.toBeDefined();
  await eventually(() => expect(TokenService.isSignedIn).toBe(false));
  expect(connection.isIdle).toBe(true);
});

test('a server that refuses each attempt is asked for the reason only once', async () => {
  for (let attempt = 0; attempt < 3; attempt++) {
    server.control.next('/im', { loseRequest: true });
    await expect(connection.connect()).rejects.toBeDefined();
  }
  // Answered after the requests above.
  await PetManagerApi.getFriendRequestCount();
  expect(server.control.requestsTo('im/friendRequest/requests/count')).toHaveLength(2);
});

test('only a connection that lasted for 10 s resets the reconnect delay', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  const breakOff = async () => {
    const lost = onLost.mock.calls.length;
    server.breakSockets();
    await eventually(() => expect(onLost).toHaveBeenCalledTimes(lost + 1));
  };
  const reopensAfter = async (ms: number) => {
    const before = opened.mock.calls.length;
    await time.advance(ms - 1);
    expect(connection.isReady).toBe(false);
    await time.advance(1);
    await eventually(() => expect(opened).toHaveBeenCalledTimes(before + 1));
  };
  await connection.connect();
  await breakOff();
  await reopensAfter(1000);
  await time.advance(9_999);
  await breakOff();
  await reopensAfter(2000);
  await time.advance(10_000);
  await breakOff();
  await reopensAfter(1000);

  // Closing and connecting again, as for the next resident, also resets the delay.
  connection.close();
  await connection.connect();
  await breakOff();
  await reopensAfter(1000);
});

test('signing out ends an attempt, a connection and a planned attempt', async () => {
  const attempt = connection.connect();
  signOut();
  await attempt;
  expect(connection.isIdle).toBe(true);

  signIn(xiaoman);
  await connection.connect();
  server.breakSockets();
  await eventually(() => expect(onLost).toHaveBeenCalled());
  signOut();
  await time.advance(60_000);
  expect(connection.isIdle).toBe(true);
  expect(opened).toHaveBeenCalledOnce();
});
