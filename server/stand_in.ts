import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import { asMap, decodeJson, encodeJson, type Json } from '../src/app/core/utils/json_value.ts';
import { type Call, Envelope, EventStream, Refusal } from './domain.ts';
import { domains } from './domains/index.ts';
import { serveFile } from './files.ts';
import { serveMerchantWeb } from './merchant_web/serve.ts';
import { joined, router } from './routes.ts';
import { seedPastOrders } from './seeds/past.ts';
import { serveSockets } from './sockets.ts';
import { type Resident, World } from './world.ts';

/**
 * Takes the place of the product's server: the same paths, the same envelope, real state and real checks.
 * Everything lives in memory and starts anew with the process.
 */
export async function startStandIn() {
  const world = new World();
  const { control } = world;
  seedPastOrders(world);
  const made = domains.map((make) => make(world));
  const merchantWeb = await serveMerchantWeb();
  const find = router(made.map((domain) => domain.calls));

  const server = createServer((request, response) => {
    // A request that breaks off, such as the upload of a page that is closed, must not end the server.
    serve(request, response).catch((error) => {
      console.warn(`${request.method} ${request.url}: ${error.message}`);
      response.destroy();
    });
  });

  // One request per connection: Chromium silently retries a request that breaks off on a reused one, which would hide a
  // scripted `loseRequest`.
  server.maxRequestsPerSocket = 1;

  async function serve(request: IncomingMessage, response: ServerResponse) {
    const url = new URL(request.url ?? '/', 'http://localhost');
    response.setHeader('Access-Control-Allow-Origin', '*');
    response.setHeader('Access-Control-Allow-Headers', '*, Authorization');
    response.setHeader('Access-Control-Allow-Methods', '*');
    if (request.method === 'OPTIONS') return response.end();
    if (!url.pathname.startsWith('/prod-api/')) return serveFile(request, response, url, merchantWeb.url);

    const path = url.pathname.slice('/prod-api/'.length);
    const query = Object.fromEntries(url.searchParams);
    const { body, files } = await readBody(request);
    control.requests.push({ method: request.method ?? '', path, query, body, headers: request.headers });
    const script = control.take(path);
    if (script?.delay) await sleep(script.delay);
    await script?.released;
    if (script?.loseRequest) return request.socket.destroy();
    if (script?.status) return response.writeHead(script.status).end();
    const call = { query, body, files, resident: world.byToken(request.headers.authorization) };
    const target = `${request.method} ${path}`;
    const reply = script?.envelope ?? (await answer(target, find(target), call));
    if (script?.loseResponse) return request.socket.destroy();
    if (reply instanceof EventStream) stream(response, reply);
    else send(response, reply);
  }

  const sockets = serveSockets(server, world, new Map(joined(made.map((domain) => domain.sockets))));

  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const url = `http://localhost:${(server.address() as AddressInfo).port}`;
  world.origin = url;
  const close = () => {
    sockets.close();
    server.closeAllConnections();
    return Promise.all([merchantWeb.close(), new Promise((resolve) => server.close(resolve))]);
  };
  return { url, merchantWeb: merchantWeb.url, world, control, breakSockets: sockets.breakSockets, close };
}

export type StandIn = Awaited<ReturnType<typeof startStandIn>>;

async function answer(
  target: string,
  found: ReturnType<ReturnType<typeof router>>,
  call: Omit<Call, 'params' | 'resident'> & { resident?: Resident },
): Promise<Json | EventStream> {
  if (!found) {
    console.warn(`no answer for ${target}`);
    return { code: 404, msg: '接口不存在' };
  }
  const { handler, params } = found;
  if (!call.resident && !handler.open) return { code: 401, msg: '登录状态已过期' };
  try {
    const result = await handler({ ...call, params } as Call);
    if (result instanceof EventStream) return result;
    const fields = result instanceof Envelope ? result.fields : { data: result ?? null };
    return { code: 200, msg: '操作成功', ...fields };
  } catch (error) {
    if (error instanceof Refusal) return { code: 500, msg: error.message };
    console.error(target, error);
    return { code: 500, msg: '服务器开小差了' };
  }
}

async function readBody(request: IncomingMessage): Promise<Pick<Call, 'body' | 'files'>> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk);
  const bytes = Buffer.concat(chunks);
  const type = request.headers['content-type'] ?? '';
  if (!type.startsWith('multipart/')) {
    const text = bytes.toString();
    return { body: text ? asMap(decodeJson(text)) : {}, files: [] };
  }
  const form = [...(await new Response(bytes, { headers: { 'content-type': type } }).formData())];
  return {
    body: Object.fromEntries(form.filter(([, value]) => typeof value === 'string')),
    files: form.flatMap(([field, file]) => (typeof file === 'string' ? [] : [{ field, file }])),
  };
}

function send(response: ServerResponse, envelope: Json) {
  response.setHeader('Content-Type', 'application/json; charset=utf-8');
  response.end(encodeJson(envelope));
}

function stream(response: ServerResponse, { start }: EventStream) {
  response.writeHead(200, { 'Content-Type': 'text/event-stream; charset=utf-8' });
  const stop = start((event) => void response.write(`data: ${encodeJson(event)}\n\n`));
  response.on('close', stop);
}
