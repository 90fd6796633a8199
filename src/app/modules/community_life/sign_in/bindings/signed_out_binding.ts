import { page } from '@/app/core/navigation/entry';
import { SignedOutView } from '../views/signed_out_view';

export default page(SignedOutView);
