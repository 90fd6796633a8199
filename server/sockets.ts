import type { Server } from 'node:http';
import { setTimeout as sleep } from 'node:timers/promises';
import { WebSocketServer } from 'ws';
import { asMap, decodeJson } from '../src/app/core/utils/json_value.ts';
import type { Domain } from './domain.ts';
import type { World } from './world.ts';

/** Accepts websockets at the paths of `handlers`, and records for tests what the app sends there. */
export function serveSockets(
  server: Server,
  world: World,
  handlers: Map<string, NonNullable<Domain['sockets']>[string]>,
) {
  const { control } = world;
  const upgrades = new WebSocketServer({ noServer: true });
  const closing = new AbortController();

  server.on('upgrade', async (request, socket, head) => {
    const { pathname: path, searchParams } = new URL(request.url ?? '/', 'http://localhost');
    const script = control.take(path);
    if (script?.delay)
      await sleep(script.delay, undefined, { signal: closing.signal }).catch(() => undefined);
    if (script?.loseRequest || closing.signal.aborted) return socket.destroy();
    const query = Object.fromEntries(searchParams);
    const resident = world.byToken(query.token);
    const accept = handlers.get(path);
    if (!accept || !resident) return socket.end(`HTTP/1.1 ${accept ? 401 : 404} \r\n\r\n`);
    upgrades.handleUpgrade(request, socket, head, (webSocket) => {
      webSocket.on('message', (data, isBinary) => {
        const message = isBinary ? (data as Buffer) : asMap(decodeJson(data.toString()));
        control.frames.push({ path, resident, message });
      });
      webSocket.on('close', (code, reason) => control.closes.push({ path, code, reason: reason.toString() }));
      accept(webSocket, { resident, query, control });
    });
  });

  /** Breaks all connections off, as a bad network does. */
  const breakSockets = () => {
    for (const client of upgrades.clients) client.terminate();
  };
  const close = () => {
    closing.abort();
    breakSockets();
  };
  return { breakSockets, close };
}
