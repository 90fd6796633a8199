import { page } from '@/app/core/navigation/entry';
import { BlindBoxController } from '../controllers/blind_box_controller';
import { BlindBoxView } from '../views/blind_box_view';

export default page(BlindBoxView, (entry) => entry.put(BlindBoxController));
