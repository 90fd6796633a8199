import { page } from '@/app/core/navigation/entry';
import { SignedInView } from '../views/signed_in_view';

export default page(SignedInView);
