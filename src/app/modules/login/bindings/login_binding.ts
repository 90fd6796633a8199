import { page } from '@/app/core/navigation/entry';
import { LoginController } from '../controllers/login_controller';
import { LoginView } from '../views/login_view';

export default page(LoginView, (entry) => entry.put(LoginController));
