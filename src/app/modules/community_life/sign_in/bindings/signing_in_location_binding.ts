import { page } from '@/app/core/navigation/entry';
import { NoActivity } from '../views/no_activity';

/** Nothing leads here with an activity yet. */
export default page(NoActivity);
