import { page } from '@/app/core/navigation/entry';
import { SignedOutSuccessfullyView } from '../views/signed_out_successfully_view';

export default page(SignedOutSuccessfullyView);
