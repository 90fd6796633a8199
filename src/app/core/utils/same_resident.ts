import { when } from 'mobx';
import { services } from '@/app/core/services';
import { TokenService } from '@/app/data/services/token_service';
import { SignedOut } from './failure';

/** To be asked later: whether the resident who is signed in now has left since. They may have got a new token. */
export function watchResident(): () => boolean {
  const token = services.maybe(TokenService)?.token;
  const { userId } = TokenService;
  return () => {
    const current = services.maybe(TokenService)?.token;
    return token !== undefined && token !== current && (!current || userId !== TokenService.userId);
  };
}

/**
 * For what takes a while before a request follows: another request, choosing a picture, converting a film, waiting for
 * one's turn. When its resident signs out meanwhile, the flow ends here, or it would go on as whoever signs in next.
 */
export async function bySameResident<T>(work: Promise<T>, isChange = false): Promise<T> {
  const hasLeft = watchResident();
  let stop = () => {};
  const leaving = new Promise<never>((_, reject) => {
    stop = when(hasLeft, () => reject(new SignedOut(isChange)));
  });
  return Promise.race([work, leaving]).finally(stop);
}
