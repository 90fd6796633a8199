import { page } from '@/app/core/navigation/entry';
import { SquareCommunityPropertyComplaintDetailView } from '../property_complaints';

export default page(SquareCommunityPropertyComplaintDetailView);
