import { toast } from '@/app/core/widgets/toast';
import { Outdated } from './failure';

/**
 * Makes a change and shows `done`; resolves to whether it was made. If the record is `Outdated`, this shows the reason
 * instead of throwing: there is nothing left to do, so the form can close in both cases.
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
