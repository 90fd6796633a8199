import { nav } from '@/app/core/navigation/navigator';
import { toast } from '@/app/core/widgets/toast';
import { TokenService } from '@/app/data/services/token_service';

/** Returns whether the resident is signed in. If not, it opens the login page. */
export function ensureSignedIn(): boolean {
  if (TokenService.isSignedIn) return true;
  toast('请先登录');
  nav.push('/login');
  return false;
}
