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
 * For work on the phone that a request follows, such as choosing a picture, converting a film or waiting for one's turn.
 * When its resident has signed out meanwhile, the flow ends here, or it would go on as whoever signs in next.
 */
export async function bySameResident<T>(work: Promise<T>): Promise<T> {
  const hasLeft = watchResident();
  await work.catch(() => undefined);
  if (hasLeft()) throw new SignedOut();
  return work;
}
