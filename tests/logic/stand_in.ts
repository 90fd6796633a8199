import { vi } from 'vitest';
import { AppConfig } from '@/app/core/app_config';
import { services } from '@/app/core/services';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import { TokenService } from '@/app/data/services/token_service';
import { type HttpTransport, setHttpTransport, TransportFailure } from '@/platform/http_transport';
import { type StandIn, startStandIn } from '../../server/stand_in.ts';

export const [xiaoman, zhou, chen] = ['13800138000', '13900139000', '13700137000'];

let standIn: StandIn | undefined;

/** Carries requests where there is no browser. */
export const overFetch: HttpTransport = async ({ method, url, headers, body, onSendProgress }) => {
  const reply = await fetch(url, { method, headers, body }).catch(() => {
    throw new TransportFailure('connection', '网络连接失败', true);
  });
  onSendProgress?.(10, 10);
  return { status: reply.status, text: await reply.text() };
};

/** From here on the server does what it is asked at that path, and its word gets lost. */
export const loseReplies = (path: string) =>
  setHttpTransport(async (request) => {
    const reply = await overFetch(request);
    if (request.url.endsWith(path)) throw new TransportFailure('connection', '网络连接失败', true);
    return reply;
  });

/** A server of its own for the test, with the app's calls and sockets going there. */
export async function startServer(): Promise<StandIn> {
  standIn = await startStandIn();
  vi.spyOn(AppConfig, 'server', 'get').mockReturnValue(`${standIn.url}/prod-api/`);
  setHttpTransport(overFetch);
  services.put(TokenService, new TokenService());
  return standIn;
}

export async function stopServer() {
  TokenService.to.token = undefined;
  await standIn?.close();
  services.clear();
  vi.restoreAllMocks();
}

/** Makes the resident with that phone the one who uses the app. */
export function signIn(phone: string) {
  const resident = standIn?.world.byPhone(phone);
  if (!standIn || !resident) throw new Error(`nobody has the phone ${phone}`);
  TokenService.to.userInfo = UserInfoModel.fromJson({ userId: resident.id, nickName: resident.nickName });
  TokenService.to.token = standIn.world.signIn(resident);
  return resident;
}

export function signOut() {
  TokenService.to.userInfo = undefined;
  TokenService.to.token = undefined;
}
