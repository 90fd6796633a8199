import { BehaviorReporter } from '@/app/core/utils/behavior_reporter';
import { DioHttp } from '@/app/core/utils/dio_http';
import { asMap, encodeJson, type Int64, type Json } from '@/app/core/utils/json_value';
import { type AddressModel, addressJson } from '@/app/data/models/address_model';
import type { OrderBuyModel } from '@/app/data/models/order/buy';
import { TokenService } from '@/app/data/services/token_service';

const loading = { extra: { loading: true } };

/** Orders a used thing; answers the order as the server has it. */
export async function createSecondhOrder(thing: OrderBuyModel, address?: AddressModel): Promise<Json> {
  const { id: itemId, userId: sellerId, originalPrice = 0, price, shipping } = thing;
  const expressPrice = shipping?.price ?? 0;
  const data = {
    itemId,
    buyerId: TokenService.userId,
    sellerId,
    originalPrice,
    expressPrice: String(expressPrice),
    finalPrice: price + expressPrice,
    shippingAddress: encodeJson(address ? addressJson(address) : {}),
  };
  const reply = await DioHttp.post('community/SecondHandOrder', { data, ...loading });
  BehaviorReporter.instance.reportCurrentAction('创建二手订单', 'order', { targetId: String(itemId) });
  return asMap(reply.data);
}

export interface GigBooking {
  gigPostId: Int64;
  unitCount: number;
  /** "2026-05-01 09:30:00" */
  serviceTime: string;
  serviceAddress: string;
  contactName: string;
  contactPhone: string;
  remark: string;
}

/** Orders an odd job, likewise. */
export async function submitEmploymentOrder({ gigPostId, remark, ...booking }: GigBooking): Promise<Json> {
  const data = { gigPostId: String(gigPostId), ...booking, ...(remark.trim() && { remark: remark.trim() }) };
  return asMap((await DioHttp.post('community/gigOrder/create', { data, ...loading })).data);
}
