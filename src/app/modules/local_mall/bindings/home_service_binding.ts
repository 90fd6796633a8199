import { HomeServicePage } from '../views/home_service_page';
import { mallPage } from './mall_page';

export default mallPage(HomeServicePage);
