import { TokenService } from '@/app/data/services/token_service';
import { settings } from '@/settings';

const hostOf = (address: string) => (address ? new URL(address).host : undefined);
const isThisMachine = ({ hostname }: URL) => ['localhost', '127.0.0.1'].includes(hostname);

/** Whether a page belongs to the product, and nobody on the way can listen. */
function isOwn(url: URL): boolean {
  const isSafe = url.protocol === 'https:' || (import.meta.env.MODE !== 'production' && isThisMachine(url));
  if (!isSafe) return false;
  if ([hostOf(settings.merchantWeb), hostOf(settings.testServer)].includes(url.host)) return true;
  return url.host === hostOf(settings.productionServer) && /^\/prod-api(\/|$)/.test(url.pathname);
}

/** The product's own pages know who opens them. */
export function signedInLink(address: string): string {
  const url = new URL(address);
  const token = TokenService.to.token?.trim();
  if (token && isOwn(url)) url.searchParams.set('token', token);
  return url.href;
}
