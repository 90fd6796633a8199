import { page } from '@/app/core/navigation/entry';
import { HonourRoll } from '../controllers/honour_roll';
import { DiscoveryRankView } from '../views/discovery_rank_view';

export default page(DiscoveryRankView, (entry) => entry.put(HonourRoll));
