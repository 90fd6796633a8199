import { page } from '@/app/core/navigation/entry';
import type { PropertyPaymentItem } from '@/app/data/models/property_payment';
import { SquareCommunityPropertyPaymentDetailController } from '../controllers/square_community_property_payment_detail_controller';
import { SquareCommunityPropertyPaymentDetailView } from '../views/square_community_property_payment_detail_view';

declare global {
  interface PageTypes {
    '/square/community/property-payment/detail': { args: PropertyPaymentItem };
  }
}

export default page(SquareCommunityPropertyPaymentDetailView, (entry) =>
  entry.put(SquareCommunityPropertyPaymentDetailController),
);
