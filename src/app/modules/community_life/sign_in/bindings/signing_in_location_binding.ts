import { page } from '@/app/core/navigation/entry';
import { NoActivity } from '../widgets/no_activity';

/** Nothing leads here with an activity yet. */
export default page(NoActivity);
