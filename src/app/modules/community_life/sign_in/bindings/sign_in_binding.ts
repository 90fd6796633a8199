import { page } from '@/app/core/navigation/entry';
import { SignInView } from '../views/sign_in_view';

export default page(SignInView);
