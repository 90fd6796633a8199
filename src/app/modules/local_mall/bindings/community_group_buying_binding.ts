import { page } from '@/app/core/navigation/entry';
import { CommunityGroupBuyingPage } from '../views/community_group_buying_page';

export default page(CommunityGroupBuyingPage);
