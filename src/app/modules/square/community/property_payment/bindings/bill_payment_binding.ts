import { page } from '@/app/core/navigation/entry';
import type { PropertyBill } from '@/app/data/models/property_bill';
import { BillPaymentController } from '../controllers/bill_payment_controller';
import { BillPaymentView } from '../views/bill_payment_view';

declare global {
  interface PageTypes {
    /** Answers true once the server lists the bill as paid. */
    '/square/community/property-payment/detail': { args: PropertyBill; result: true };
  }
}

export default page(BillPaymentView, (entry) => entry.put(BillPaymentController));
