import { page } from '@/app/core/navigation/entry';
import { CommunityShowcasePage } from '../views/community_showcase_page';

export default page(CommunityShowcasePage);
