import { page } from '@/app/core/navigation/entry';
import { ReleaseSet } from '../views/release_set';

declare global {
  interface PageTypes {
    /** Who may see a post, by the server's number; completes with the new choice. */
    '/release/set': { args: { visibility: number }; result: number };
  }
}

export default page(ReleaseSet);
