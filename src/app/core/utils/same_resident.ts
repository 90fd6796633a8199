import { when } from 'mobx';
import { services } from '@/app/core/services';
import { TokenService } from '@/app/data/services/token_service';
import { SignedOut } from './failure';

/** Returns a function that tells whether the present resident has signed out since. A new token alone doesn't count. */
export function watchResident(): () => boolean {
  const token = services.maybe(TokenService)?.token;
  const { userId } = TokenService;
  return () => {
    const current = services.maybe(TokenService)?.token;
    return token !== undefined && token !== current && (!current || userId !== TokenService.userId);
  };
}

/**
 * Awaits work that a request depends on, such as another request, choosing a picture or converting a film. Rejects with
 * `SignedOut` as soon as the resident signs out, or the request would be sent for whoever signs in next.
 */
export async function bySameResident<T>(work: Promise<T>, isChange = false): Promise<T> {
  const hasLeft = watchResident();
  let stop = () => {};
  const leaving = new Promise<never>((_, reject) => {
    stop = when(hasLeft, () => reject(new SignedOut(isChange)));
  });
  return Promise.race([work, leaving]).finally(stop);
}
