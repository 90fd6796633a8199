import { page } from '@/app/core/navigation/entry';
import { CharityHome } from '../controllers/charity_home';
import { CharityHomeView } from '../views/charity_home_view';

const Page = () => (
  <div className="screen">
    <CharityHomeView />
  </div>
);

export default page(Page, (entry) => entry.put(CharityHome));
