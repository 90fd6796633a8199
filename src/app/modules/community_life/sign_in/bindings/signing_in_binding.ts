import { page } from '@/app/core/navigation/entry';
import { SigningInView } from '../views/signing_in_view';

export default page(SigningInView);
