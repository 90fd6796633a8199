import { afterEach, beforeEach, vi } from 'vitest';
import { AppConfig } from '@/app/core/app_config';
import { services } from '@/app/core/services';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import { TokenService } from '@/app/data/services/token_service';
import { type HttpTransport, setHttpTransport, TransportFailure } from '@/platform/http_transport';
import { type StandIn, startStandIn } from '../../server/stand_in.ts';
import { chen, xiaoman, zhou } from '../residents.ts';

export { chen, xiaoman, zhou };

/** The server of the running test, in files that call `withServer`. */
export let server: StandIn;

/** Sends the app's requests with `fetch`, because Node has no XMLHttpRequest. */
export const sendWithFetch: HttpTransport = async ({ method, url, headers, body, onSendProgress }) => {
  const reply = await fetch(url, { method, headers, body }).catch(() => {
    throw new TransportFailure('connection', '网络连接失败', true);
  });
  onSendProgress?.(10, 10);
  return { status: reply.status, text: await reply.text() };
};

/** From now on, requests to this path reach the server, but their responses get lost. */
export const loseReplies = (path: string) =>
  setHttpTransport(async (request) => {
    const reply = await sendWithFetch(request);
    if (request.url.endsWith(path)) throw new TransportFailure('connection', '网络连接失败', true);
    return reply;
  });

/**
 * Gives each test of a file a stand-in server of its own, and sends the app's requests and sockets there. Call it at the
 * top of the file. `as` signs a resident in.
 */
export function withServer({ as }: { as?: string } = {}) {
  beforeEach(async () => {
    server = await startStandIn();
    vi.spyOn(AppConfig, 'server', 'get').mockReturnValue(`${server.url}/prod-api/`);
    setHttpTransport(sendWithFetch);
    services.put(TokenService, new TokenService());
    if (as) signIn(as);
  });
  afterEach(async () => {
    TokenService.to.token = undefined;
    await server.close();
    services.clear();
    vi.restoreAllMocks();
  });
}

/** Signs in the resident with this phone number. */
export function signIn(phone: string) {
  const resident = server.world.byPhone(phone);
  TokenService.to.userInfo = UserInfoModel.fromJson({ userId: resident.id, nickName: resident.nickName });
  TokenService.to.token = server.world.signIn(resident);
  return resident;
}

export function signOut() {
  TokenService.to.userInfo = undefined;
  TokenService.to.token = undefined;
}

/** Calls the server as another resident, who is signed in on their own phone. */
export async function postAs(phone: string, path: string, body: object = {}) {
  const token = server.world.signIn(server.world.byPhone(phone));
  const headers = { Authorization: token, 'Content-Type': 'application/json' };
  await fetch(`${server.url}/prod-api/${path}`, { method: 'POST', headers, body: JSON.stringify(body) });
}

/** Sends 林小满 a private message. `type` 0 is a text. */
export const writeToXiaoman = (phone: string, content: string, type = 0) =>
  postAs(phone, 'im/message/private/send', {
    recvId: server.world.byPhone(xiaoman).id,
    conversationType: '',
    isTemporary: false,
    content,
    type,
  });
