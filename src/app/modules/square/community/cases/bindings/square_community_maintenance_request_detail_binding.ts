import { page } from '@/app/core/navigation/entry';
import { SquareCommunityMaintenanceRequestDetailView } from '../maintenance_requests';

export default page(SquareCommunityMaintenanceRequestDetailView);
