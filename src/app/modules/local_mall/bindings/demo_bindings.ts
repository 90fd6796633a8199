import type { Entry } from '@/app/core/navigation/entry';
import { page } from '@/app/core/navigation/entry';
import { DemoOrderController, type MallOrder } from '../controllers/demo_order_controller';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { MallCommentPage, MallOrderDetailPage, MallRefundPage } from '../views/demo_order_pages';
import {
  MallMessagesPage,
  MallMyOrderPage,
  MallOrderManagePage,
  MallPickerSelectPage,
  MallPickupPointPage,
  MallProfilePage,
  MallRecentGroupPage,
} from '../views/demo_pages';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    '/mall/my-order': { args?: { tab?: number } };
    '/mall/order-detail': { args?: { order?: MallOrder } };
    '/mall/refund': { args?: { order?: MallOrder } };
    '/mall/comment': { args?: { order?: MallOrder } };
  }
}

const bind = (entry: Entry) => {
  entry.put(LocalMallLogic);
  entry.put(DemoOrderController);
};

export const orderDetail = page(MallOrderDetailPage, bind);
export const refund = page(MallRefundPage, bind);
export const comment = page(MallCommentPage, bind);
export const myOrder = mallPage(MallMyOrderPage);
export const pickerSelect = mallPage(MallPickerSelectPage);
export const pickupPoint = mallPage(MallPickupPointPage);
export const profile = mallPage(MallProfilePage);
export const recentGroup = mallPage(MallRecentGroupPage);
export const messages = mallPage(MallMessagesPage);
export const orderManage = mallPage(MallOrderManagePage);
