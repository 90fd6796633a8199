import { page } from '@/app/core/navigation/entry';
import { DiscoveryRankController } from '../controllers/discovery_rank_controller';
import { DiscoveryRankView } from '../views/discovery_rank_view';

export default page(DiscoveryRankView, (entry) => entry.put(DiscoveryRankController));
