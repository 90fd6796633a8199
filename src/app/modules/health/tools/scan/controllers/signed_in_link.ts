import { TokenService } from '@/app/data/services/token_service';
import { settings } from '@/settings';

const hostOf = (address: string) => (address ? new URL(address).host : undefined);
const isThisMachine = ({ hostname }: URL) => ['localhost', '127.0.0.1'].includes(hostname);

/** Whether the token may go to this page: it must be the product's own, over HTTPS or on a developer's machine. */
function isOwn(url: URL): boolean {
  const isSafe = url.protocol === 'https:' || (import.meta.env.MODE !== 'production' && isThisMachine(url));
  if (!isSafe) return false;
  if ([hostOf(settings.merchantWeb), hostOf(settings.testServer)].includes(url.host)) return true;
  return url.host === hostOf(settings.productionServer) && /^\/prod-api(\/|$)/.test(url.pathname);
}

/** Adds the sign-in token to links to the product's own pages. */
export function signedInLink(address: string): string {
  const url = new URL(address);
  const token = TokenService.to.token?.trim();
  if (token && isOwn(url)) url.searchParams.set('token', token);
  return url.href;
}
