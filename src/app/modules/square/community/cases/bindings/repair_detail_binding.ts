import { page } from '@/app/core/navigation/entry';
import { RepairDetailView } from '../repairs';

export default page(RepairDetailView);
