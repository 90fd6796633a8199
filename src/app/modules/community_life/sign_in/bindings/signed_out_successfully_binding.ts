import { page } from '@/app/core/navigation/entry';
import type { CharityActivityModel } from '@/app/data/models/community_activity';
import { SignedOutSuccessfullyView } from '../views/signed_out_successfully_view';

declare global {
  interface PageTypes {
    '/square/community/signedOutSuccessfully': {
      args: { result: unknown; activity?: CharityActivityModel };
    };
  }
}

export default page(SignedOutSuccessfullyView);
