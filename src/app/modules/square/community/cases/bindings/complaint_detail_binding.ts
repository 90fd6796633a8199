import { page } from '@/app/core/navigation/entry';
import { ComplaintDetailView } from '../complaints';

export default page(ComplaintDetailView);
