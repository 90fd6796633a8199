import { page } from '@/app/core/navigation/entry';
import { BlindBoxRecordsController } from '../controllers/blind_box_records_controller';
import { BlindBoxRecordsView } from '../views/blind_box_records_view';

export default page(BlindBoxRecordsView, (entry) => entry.put(BlindBoxRecordsController));
