import { page } from '@/app/core/navigation/entry';
import { CharityHomeController } from '../controllers/charity_home_controller';
import { CharityHomeView } from '../views/charity_home_view';

const Page = () => (
  <div className="screen">
    <CharityHomeView />
  </div>
);

export default page(Page, (entry) => entry.put(CharityHomeController));
