import { page } from '@/app/core/navigation/entry';
import { SignCodeView } from '../views/sign_code_view';

export default page(SignCodeView);
