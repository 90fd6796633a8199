import { toast } from '@/app/core/widgets/toast';
import { Outdated } from './failure';

/**
 * Makes a change and says `done`; answers whether it was made. Where the record has moved on since it was shown, that is
 * said in its place: whatever asked for the change has nothing left to do and can close, too.
 */
export async function finish(change: () => Promise<unknown>, done: string): Promise<boolean> {
  try {
    await change();
  } catch (error) {
    if (!(error instanceof Outdated)) throw error;
    toast(error.message);
    return false;
  }
  toast(done);
  return true;
}
