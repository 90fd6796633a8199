import { page } from '@/app/core/navigation/entry';
import { CrystalRecordsController } from '../controllers/crystal_records_controller';
import { CrystalRecordsView } from '../views/crystal_records_view';

export default page(CrystalRecordsView, (entry) => entry.put(CrystalRecordsController));
